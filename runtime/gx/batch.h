#pragma once

#include "texture_cache.h"
#include "vertices.h"

// What the game draws between two copies of the screen. It is collected here and goes to OpenGL all at once, usually in
// a single draw call: each primitive names its own texture, palette and blending.

// On the console's screen of 640 x 480 units, from its left top corner.
struct Area {
    s32 x, y, width, height;
    bool operator==(const Area&) const = default;
};
constexpr Area kWholeScreen{0, 0, 640, 480};

// How a color meets the one on the screen. Most ways of blending are up to the shader; the others take fixed ones.
enum class Blending : u8 { kShader, kFactors, kSubtract, kLogic };

// What holds for a whole draw call.
struct DrawState {
    f32 transform[4][4] = {{1}, {0, 1}, {0, 0, 1}, {0, 0, 0, 1}};
    Area viewport = kWholeScreen, scissor = kWholeScreen;
    Blending blending = Blending::kShader;
    u8 source_factor = 0, target_factor = 0, logic = 0;  // for the fixed ways, by the console's codes

    bool operator==(const DrawState&) const = default;
};

struct Draw {
    DrawState state;
    std::shared_ptr<GpuPicture> picture;  // its texture is a copy of the screen instead of the atlas
    u32 first_index;
};

// What a primitive is painted with, by the console's codes.
struct PaintState {
    bool textured = false;
    TextureKey texture{};
    u8 wrap_s = 0, wrap_t = 0;
    bool linear = false;
    u32 tlut = 0;
    u8 source_factor = 1, target_factor = 0;  // the shader's blending

    bool operator==(const PaintState&) const = default;
};

struct Batch {
    static constexpr u32 kMaxVertices = 1 << 16, kMaxPaletteRows = 1024;

    // As the game has set them. What is drawn next follows them once stale is set.
    DrawState state;
    PaintState paint;
    bool stale = true;

    // What is collected.
    std::vector<Vertex> vertices = std::vector<Vertex>(kMaxVertices);
    u32 vertex_count = 0;
    std::vector<u32> indices = std::vector<u32>(kMaxVertices * 3);  // of triangles
    u32 index_count = 0;
    std::vector<u32> palettes;  // rows of 256 colors
    std::vector<Draw> draws;

    bool prepare(u32 count);  // false when the batch must be drawn before it can take that many vertices
    void begin_strip(u32 count);
    void begin_quads(u32 count);
    void finish_primitive();  // once its vertices are written
    void reset();

private:
    u32 primitive_start = 0;

    u32 begin(u32 count);
    u32 palette_row(TlutRegion& region);
    u32 look();
};

extern Batch batch;
