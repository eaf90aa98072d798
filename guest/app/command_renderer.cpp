#include "guest/app/command_renderer.h"

#include "runtime/core/convert.h"
#include "runtime/core/loops.h"

#include <cmath>

namespace {

struct BlendMode {
    be_u32 type, source_factor, target_factor, logic;
};

constexpr Table<BlendMode> kBlendModes{0x80230518};  // the first is what draw_fill_rect expects, too
constexpr u32 kBlendModeCount = 6;
constexpr Table<be_u32> kCornerOrder{0x802304D8};

constexpr Constant<f32> kZero{0x8039B5F0};
constexpr Constant<f32> kMiddleX{0x8039B610}, kMiddleY{0x8039B618};  // of the screen: the camera's origin
constexpr Constant<f32> kAngleScale{0x8039B61C}, kAngleDivisor{0x8039B620};
constexpr Constant<f32> kGridCell{0x8039B624};
constexpr u32 kMostGridCells = 0xFFFF / 4;

struct Corner {
    s16 x, y;
};

// A command ready for the vertices. Corners and texture coordinates go left-top, right-top, left-bottom, right-bottom.
struct Quad {
    Corner corners[4];
    f32 s0, t0, s1, t1;
    Rgba colour;
};

void place_upright(const DrawCommand& c, Corner (&corners)[4]) {
    f32 left = std::floor(c.position.x - c.pivot.x * c.scale.x - kMiddleX);
    f32 top = std::floor(c.position.y - c.pivot.y * c.scale.y - kMiddleY);
    s16 x0 = to_s16(left), x1 = to_s16(left + c.size.x * c.scale.x);
    s16 y0 = to_s16(top), y1 = to_s16(top + c.size.y * c.scale.y);
    corners[0] = {x0, y0}, corners[1] = {x1, y0}, corners[2] = {x0, y1}, corners[3] = {x1, y1};
}

void place_rotated(const DrawCommand& c, Corner (&corners)[4]) {
    f32 angle = c.rotation * kAngleScale / kAngleDivisor;
    f32 cosine = f32(std::cos(f64(angle))), sine = f32(std::sin(f64(angle)));
    for (u32 i = 0; i < 4; ++i) {
        f32 x = -c.pivot.x * c.scale.x + f32(i & 1) * c.scale.x * c.size.x;
        f32 y = -c.pivot.y * c.scale.y + f32(i >> 1) * c.size.y * c.scale.y;
        f32 turned_x = x * cosine - y * sine, turned_y = x * sine + y * cosine;
        corners[i] = {to_s16(std::floor(turned_x - kMiddleX + c.position.x)),
                      to_s16(std::floor(c.position.y + (turned_y - kMiddleY)))};
    }
}

Rgba premultiplied(Rgba c) {
    return {u8(c.red * c.alpha / 255), u8(c.green * c.alpha / 255), u8(c.blue * c.alpha / 255), c.alpha};
}

void set_blend_mode(VideoSystem* video, u32 selector) {
    if (video->blend_mode == selector) return;
    video->blend_mode = selector;
    u32 index = selector >> kBlendShift;
    const BlendMode& mode = kBlendModes[index < kBlendModeCount ? index : 0];
    gx_set_blend_mode(mode.type, mode.source_factor, mode.target_factor, mode.logic);
}

void draw_strip(VideoSystem* video, const Quad& quad) {
    video_set_vertex_format(video, kTextured);
    GXBegin(kGXTriangleStrip, 0, 4);
    for (u32 i = 0; i < 4; ++i) {
        Corner corner = quad.corners[i];
        GXPosition3s16(corner.x, corner.y, 0);
        GXColor1u32(quad.colour);
        GXTexCoord2f32(i & 1 ? quad.s1 : quad.s0, i >> 1 ? quad.t1 : quad.t0);
    }
}

f32 mix(f32 from, f32 to, u32 step, u32 steps) { return (f32(steps - step) * from + f32(step) * to) / f32(steps); }

void draw_grid(VideoSystem* video, const Quad& quad, u32 columns, u32 rows) {
    auto [c0, c1, c2, c3] = quad.corners;
    auto put_vertex = [&](u32 column, u32 row) {
        f32 top_x = mix(c0.x, c1.x, column, columns), bottom_x = mix(c2.x, c3.x, column, columns);
        f32 top_y = mix(c0.y, c1.y, column, columns), bottom_y = mix(c2.y, c3.y, column, columns);
        GXPosition2f32(mix(top_x, bottom_x, row, rows), mix(top_y, bottom_y, row, rows));
        GXColor1u32(quad.colour);
        GXTexCoord2f32(mix(quad.s0, quad.s1, column, columns), mix(quad.t0, quad.t1, row, rows));
    };
    video_set_vertex_format(video, kTexturedGrid);
    GXBegin(kGXQuads, 0, u16(4 * columns * rows));
    for (u32 row : times(rows)) {
        for (u32 column = 0; column < columns; ++column) {
            put_vertex(column, row);
            put_vertex(column + 1, row);
            put_vertex(column + 1, row + 1);
            put_vertex(column, row + 1);
        }
    }
}

u64 grid_cells(Corner from, Corner to) {
    f32 x = f32(to.x - from.x), y = f32(to.y - from.y);
    return u64(to_u32(f32(std::sqrt(f64(x * x + y * y))) / kGridCell)) + 1;
}

}  // namespace

GUEST_FUNCTION(80008BC0, video_set_vertex_format)
void video_set_vertex_format(VideoSystem* video, u32 format) {
    if (video->vertex_format == format) return;
    video->vertex_format = format;
    GXSetTevOp(0, format == kColoured ? kGXPassColor : kGXModulate);
}

GUEST_FUNCTION(80008F10, render_draw_command)
void render_draw_command(VideoSystem* video, DrawCommand* command) {
    DrawCommand& c = *command;
    f32 zero = kZero;
    if (c.scale.y == zero || c.scale.x == zero || c.colour.alpha == 0 || c.size.x == zero || c.size.y == zero) return;
    if (c.flags & kMirrorY) c.scale.y = -c.scale.y;
    if (c.flags & kMirrorX) c.scale.x = -c.scale.x;
    c.flags &= ~(kMirrorX | kMirrorY);

    if (c.texture >= kTextureSlots) return;  // the number may come from a file
    const TextureSlot& slot = video->texture_slots[c.texture];
    if (!slot.tex_obj) return;

    Corner corners[4];
    if (c.rotation == zero) place_upright(c, corners);
    else place_rotated(c, corners);

    f32 width = f32(slot.width), height = f32(slot.height);
    Quad quad;
    for (u32 i = 0; i < 4; ++i) quad.corners[i] = corners[kCornerOrder[i]];
    quad.s0 = c.source.x / width, quad.s1 = quad.s0 + c.size.x / width;
    quad.t0 = c.source.y / height, quad.t1 = quad.t0 + c.size.y / height;
    quad.colour = c.flags & kPremultiplied ? premultiplied(c.colour) : c.colour;

    slot.texture->select_palette(c.palette);
    gx_load_texture_object(slot.tex_obj, 0);
    set_blend_mode(video, c.flags & kBlendMask);
    slot.texture->set_filter(c.flags & kLinearFilter);  // after the load: counts from this texture's next command

    if (c.flags & kGrid) {
        u64 columns = grid_cells(quad.corners[0], quad.corners[1]), rows = grid_cells(quad.corners[0], quad.corners[2]);
        u64 cells = columns * rows;
        if (cells > 1 && cells <= kMostGridCells) return draw_grid(video, quad, u32(columns), u32(rows));
    }
    draw_strip(video, quad);
}

GUEST_FUNCTION(8000A140, draw_fill_rect)
void draw_fill_rect(VideoSystem* video, const FillRect* rect) {
    video_set_vertex_format(video, kColoured);
    set_blend_mode(video, 0);
    f32 left = rect->position.x - kMiddleX, top = rect->position.y - kMiddleY;
    s16 x0 = to_s16(left), x1 = to_s16(f32(x0) + rect->size.x);
    s16 y0 = to_s16(top), y1 = to_s16(f32(y0) + rect->size.y);
    GXBegin(kGXTriangleStrip, 0, 4);
    for (Corner corner : {Corner{x0, y0}, {x1, y0}, {x0, y1}, {x1, y1}}) {
        GXPosition3s16(corner.x, corner.y, 0);
        GXColor1u32(rect->colour);
    }
}
