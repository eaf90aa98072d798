#pragma once

#include "guest/display/draw_object.h"

struct StageMap;

// The screen as a window on cells of 16 x 16 pixels.
struct CellWindow {
    static constexpr s32 kCellSize = 16;
    static constexpr s32 kRows = 31, kColumns = 41;  // its corner may lie anywhere in a cell

    s32 column, row;  // of the first cell
    s32 x, y;         // its middle on the screen

    explicit CellWindow(Vec2 scroll);
};

// A layer of the stage's background: a grid of tiles from one texture, which scrolls with the stage at its own pace and
// repeats itself downwards.
//
// A cell's low 12 bits are the tile's number, 0 is empty; the top two mirror it. Textures hold 64 tiles of 8 x 8 texels
// in a row.
struct TileLayer : DrawObject {
    static constexpr Address kTable = 0x802438D8;
    static constexpr s32 kOwnPalette = -1;

    Ptr<StageMap> owner;
    Ptr<be_u16> cells;  // the layer's own
    be_u32 texture;
    be_s32 width, height;  // in cells
    Vec2 scroll;           // the stage's
    be_u32 flags;          // DrawFlags of all its tiles
    u8 opacity;
    Vec2 parallax;
    u8 tag;
    u8 hidden;
    u8 offscreen;  // drawn into a texture first
    u8 unused;
    u8 fading;  // to another texture
    be_u32 fade_count, fade_length, fade_texture;
    be_s32 fade_delay;
    be_s32 palette_base;  // first of the 32 palettes that it runs through, or kOwnPalette: its texture's
    be_u32 palette;
    be_f32 palette_phase, palette_speed;

    void construct(StageMap* owner, u32 texture, u32 flags, u8 opacity, const Vec2& parallax, u8 tag);
    void* destroy(s32 flag);
    void draw();  // its update

    void hide() { hidden = 1; }
    void show() { hidden = 0; }
    void set_offscreen(u8 mode) { offscreen = mode; }
    be_u16* tiles() { return cells; }
    void set_texture(u32 texture, u32 frames, s32 delay);  // 0 frames: at once, else a cross-fade

    void draw_tiles(u32 sheet, const Rgba& colour);
    void render_offscreen();

private:
    void step_fade();
    void step_palette();
    void draw_offscreen();
    CellWindow window();
};
static_assert(sizeof(TileLayer) == 132 && offsetof(TileLayer, parallax) == 84 && offsetof(TileLayer, fading) == 96 &&
              offsetof(TileLayer, palette_base) == 116);

// A grid of such cells on its own, without mirrored tiles.
struct TileGridView : DrawObject {
    Ptr<be_u16> cells;
    Vec2 scroll;
    Ptr<StageMap> map;  // whose size the grid has

    void draw();
};
static_assert(sizeof(TileGridView) == 64);
