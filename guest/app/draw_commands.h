#pragma once

#include "guest/kernel/vec2.h"

// All drawing is deferred: objects push commands with a sort key into a buffer, and a render pass draws the buffer
// later, the largest key first (furthest back). Of equal keys, the first pushed is drawn last, on top.

struct Rgba {
    u8 red, green, blue, alpha;

    Rgba() = default;
    constexpr Rgba(u8 red_, u8 green_, u8 blue_, u8 alpha_) : red(red_), green(green_), blue(blue_), alpha(alpha_) {}
    constexpr Rgba(u32 rgba) : Rgba(u8(rgba >> 24), u8(rgba >> 16), u8(rgba >> 8), u8(rgba)) {}
    constexpr operator u32() const { return u32(red) << 24 | u32(green) << 16 | u32(blue) << 8 | alpha; }
};
static_assert(sizeof(Rgba) == 4);

// One colour seen through another: white changes nothing.
constexpr Rgba tinted(Rgba a, Rgba b) {
    return {u8(a.red * b.red / 255), u8(a.green * b.green / 255), u8(a.blue * b.blue / 255),
            u8(a.alpha * b.alpha / 255)};
}

// Bits of DrawCommand::flags; all others are free.
enum DrawFlags : u32 {
    kLinearFilter = 1,
    kGrid = 1 << 10,     // a large picture is drawn in cells, not as two triangles
    kMirrorX = 1 << 22,  // about the pivot
    kMirrorY = 1 << 23,
    kBlendShift = 28,  // three bits: one of six blend settings
    kBlendMask = 7u << kBlendShift,
    kPremultiplied = 3u << kBlendShift,  // blends with one of these bits take colours multiplied by their alpha
};

// A window of a texture, as the game's data describes it; all in texels.
struct ImageRect {
    be_u32 texture;  // slot of the video system
    be_s32 x, y, width, height;
    be_s32 pivot_x, pivot_y;  // from the window's left-top
    be_u32 flags;
};
static_assert(sizeof(ImageRect) == 32);

// One textured rectangle.
struct DrawCommand {
    be_u32 flags;
    be_u32 texture;
    Vec2 position;    // of the pivot, on the screen
    Vec2 size;        // of the window, in texels
    Vec2 source;      // the window's left-top in the texture
    Vec2 pivot;       // from the window's left-top; scaling and rotation turn about it
    Vec2 scale;       // negative: mirrored
    be_f32 rotation;  // in degrees
    Rgba colour;
    Ptr<const be_u16> palette;  // 256 entries; null: the texture's own
};
static_assert(sizeof(DrawCommand) == 60 && offsetof(DrawCommand, colour) == 52);

// The whole window, unscaled, at the origin.
void build_draw_command(DrawCommand* command, const ImageRect* image);

// A rectangle of one colour.
struct FillRect {
    Vec2 position;  // its left-top
    Vec2 size;
    Rgba colour;
};
static_assert(sizeof(FillRect) == 20);

// Records fill the storage from its end downwards, the index from its start upwards. What doesn't fit is dropped.
struct DrawCommandBuffer : Object {
    static constexpr Address kTable = 0x8023C24C;

    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
    };

    enum RecordType : u32 { kCommand = 1, kRect = 2 };

    struct Entry {
        Ptr<be_u32> record;  // its RecordType; the command or rectangle follows
        be_s32 key;
    };

    be_u32 capacity;  // bytes; a command takes 72, a rectangle 32
    be_u32 count;
    u8 sorted;
    be_u32 unused;
    Ptr<Entry> index;
    Ptr<Entry> index_end;
    Ptr<be_u32> top;  // the last record
    Vec2 offset;      // subtracted from positions that are copied out of this buffer

    void construct(u32 capacity);
    void* destroy(s32 flag);
    void reset();
    void set_offset(f32 x, f32 y);

    // Both return the stored copy, which the caller may still change.
    DrawCommand* push_command(const DrawCommand& command, s32 key);
    FillRect* push_rect(const FillRect& rect, s32 key);

    void copy_into(DrawCommandBuffer* target, Vec2 shift);

    // Once between two resets: what is pushed after it stays behind the sorted records.
    void sort();
    void sort_range(s32 first, s32 last);
};
static_assert(sizeof(DrawCommandBuffer) == 40 && offsetof(DrawCommandBuffer, offset) == 32);

// The frame's buffers. The large and the small one come in pairs, so that the last frame's commands stay intact.
constexpr Global<Ptr<DrawCommandBuffer>> draw_buffer_single{0x8039A5AC};         // sprites; joins the large one
constexpr Global<Ptr<DrawCommandBuffer>> current_draw_buffer_large{0x8039A5A8};  // the play field
constexpr Global<Ptr<DrawCommandBuffer>> current_draw_buffer_small{0x8039A5B0};  // scenes and menus, over it
constexpr Global<Ptr<DrawCommandBuffer>[2]> draw_buffers_large { 0x8039A5B8 };
constexpr Global<Ptr<DrawCommandBuffer>[2]> draw_buffers_small { 0x8039A5C0 };
constexpr Global<be_u32> draw_buffer_index{0x8039A5C8};  // the current ones
DrawCommandBuffer* draw_buffer_other_large();            // the last frame's
DrawCommandBuffer* draw_buffer_other_small();
