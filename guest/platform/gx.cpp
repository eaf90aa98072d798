#include "gx.h"

#include "runtime/gx/screen.h"
#include "runtime/shell/display.h"
#include "vi.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr u32 kLargestTlut = 16384;

Mtx44 projection;
Mtx position;
GXTlutRegion* (*tlut_region_of)(u32 name);
Area texture_source, display_source;
PictureSize drawing_size;  // changes between frames only, so that the parts of one fit together
TextureKey texture_target;

template<class T> void change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    batch.stale = true;
}

void update_transform() {
    const f32(&p)[4][4] = projection.m;
    const f32(&v)[3][4] = position.m;
    for (u32 i = 0; i < 4; ++i) {
        f32(&row)[4] = batch.state.transform[i];
        for (u32 j = 0; j < 4; ++j) row[j] = p[i][0] * v[0][j] + p[i][1] * v[1][j] + p[i][2] * v[2][j];
        row[3] += p[i][3];
    }
    batch.stale = true;
}

struct Point {
    f32 x, y, z;

    Point(f32 x_, f32 y_, f32 z_) : x(x_), y(y_), z(z_) {}
    Point(const Vec3& v) : x(v.x), y(v.y), z(v.z) {}
    f32 dot(Point b) const { return x * b.x + y * b.y + z * b.z; }
    Point cross(Point b) const { return {y * b.z - z * b.y, z * b.x - x * b.z, x * b.y - y * b.x}; }
    Point unit() const {
        f32 length = std::sqrt(dot(*this));
        return {x / length, y / length, z / length};
    }
};

}  // namespace

void mtx44_frustum(Mtx44* matrix, f32 top, f32 bottom, f32 left, f32 right, f32 near, f32 far) {
    *matrix = {{
        {2 * near / (right - left), 0, (right + left) / (right - left), 0},
        {0, 2 * near / (top - bottom), (top + bottom) / (top - bottom), 0},
        {0, 0, -near / (far - near), -far * near / (far - near)},
        {0, 0, -1, 0},
    }};
}

void mtx44_ortho(Mtx44* matrix, f32 top, f32 bottom, f32 left, f32 right, f32 near, f32 far) {
    *matrix = {{
        {2 / (right - left), 0, 0, -(right + left) / (right - left)},
        {0, 2 / (top - bottom), 0, -(top + bottom) / (top - bottom)},
        {0, 0, -1 / (far - near), -far / (far - near)},
        {0, 0, 0, 1},
    }};
}

void mtx_look_at(Mtx* matrix, const Vec3* camera, const Vec3* up, const Vec3* target) {
    Point eye = *camera;
    Point back = Point{eye.x - target->x, eye.y - target->y, eye.z - target->z}.unit();
    Point right = Point{*up}.cross(back).unit();
    Point upward = back.cross(right);
    *matrix = {{
        {right.x, right.y, right.z, -eye.dot(right)},
        {upward.x, upward.y, upward.z, -eye.dot(upward)},
        {back.x, back.y, back.z, -eye.dot(back)},
    }};
}

void* GXInit(void* memory, u32) {
    display_use_game_context();
    drawing_size = display_drawing_size();
    screen.open(drawing_size);
    return memory;
}

void GXAdjustForOverscan(const GXRenderModeObj* mode, GXRenderModeObj* copy, u16, u16) { *copy = *mode; }

void GXSetViewport(f32 x, f32 y, f32 width, f32 height, f32, f32) {
    change(batch.state.viewport, {s32(x), s32(y), s32(width), s32(height)});
}

void GXSetViewportJitter(f32 x, f32 y, f32 width, f32 height, f32 near, f32 far, u32) {
    GXSetViewport(x, y, width, height, near, far);
}

void GXSetScissor(u32 x, u32 y, u32 width, u32 height) {
    change(batch.state.scissor, {s32(x), s32(y), s32(width), s32(height)});
}

void gx_set_projection(const Mtx44* matrix, u32) {
    projection = *matrix;
    update_transform();
}

void gx_load_position_matrix(const Mtx* matrix, u32) {
    position = *matrix;
    update_transform();
}

void gx_set_blend_mode(u32 type, u32 source_factor, u32 target_factor, u32 logic) {
    DrawState& state = batch.state;
    PaintState& paint = batch.paint;
    paint.source_factor = kGXOne;
    paint.target_factor = kGXZero;
    state.blending = Blending::kShader;
    state.source_factor = state.target_factor = state.logic = 0;
    if (type == kGXSubtract) {
        state.blending = Blending::kSubtract;
    } else if (type == kGXLogic) {
        state.blending = Blending::kLogic;
        state.logic = logic & 15;
    } else if (type == kGXBlend) {
        bool needs_screen = (source_factor & 2) || target_factor >= kGXTargetAlpha;
        state.blending = needs_screen ? Blending::kFactors : Blending::kShader;
        (needs_screen ? state.source_factor : paint.source_factor) = source_factor & 7;
        (needs_screen ? state.target_factor : paint.target_factor) = target_factor & 7;
    }
    batch.stale = true;
}

void GXSetTevOp(u32, u32 op) { change(batch.paint.textured, op == kGXModulate); }

void GXSetCopyClear(GXColor color, u32) {
    u8 parts[] = {color.r, color.g, color.b, color.a};
    std::transform(parts, parts + 4, screen.clear_color, [](u8 part) { return f32(part) / 255; });
}

void DCFlushRange(const void* address, u32 size) {
    texture_cache.forget(address_of(address), size);
    batch.stale = true;
}

void GXInitTexObj(GXTexObj* object, const void* texels, u16 width, u16 height, u32 format, u32 wrap_s, u32 wrap_t,
                  u32) {
    *object = {texels, width, height, format, u8(wrap_s), u8(wrap_t), kGXLinear, kGXLinear};
}

void GXInitTexObjCI(GXTexObj* object, const void* texels, u16 width, u16 height, u32 format, u32 wrap_s, u32 wrap_t,
                    u32 mipmap, u32 tlut) {
    GXInitTexObj(object, texels, width, height, format, wrap_s, wrap_t, mipmap);
    object->tlut = tlut;
}

void GXInitTexObjLOD(GXTexObj* object, u32 min_filter, u32 mag_filter, f32, f32, f32, u32, u32, u32) {
    GXInitTexObjFilter(object, min_filter, mag_filter);
}

void GXInitTexObjFilter(GXTexObj* object, u32 min_filter, u32 mag_filter) {
    object->min_filter = u8(min_filter);
    object->mag_filter = u8(mag_filter);
}

void gx_load_texture_object(const GXTexObj* object, u32) {
    PaintState paint = batch.paint;
    paint.texture = {object->texels.address, object->width, object->height, object->format};
    paint.wrap_s = object->wrap_s & 3;
    paint.wrap_t = object->wrap_t & 3;
    paint.linear = object->mag_filter == kGXLinear;
    paint.tlut = object->tlut % kTlutRegions;
    change(batch.paint, paint);
}

void GXInitTlutRegion(GXTlutRegion* region, u32 address, u32 size) {
    *region = {address, std::min(size * 16, kLargestTlut)};
}

void gx_set_tlut_region_callback(GXTlutRegion* (*region_of)(u32 name)) { tlut_region_of = region_of; }

void gx_init_tlut_object(GXTlutObj* object, const be_u16* colors, u32 format, u16 entries) {
    *object = {colors, format, entries};
}

void gx_load_tlut(const GXTlutObj* object, u32 name) {
    if (name >= kTlutRegions || !tlut_region_of) return;
    u32 room = tlut_region_of(name)->entries, count = std::min<u32>(object->entries, room);
    if (!memory_contains(object->colors.address, count * sizeof(u16))) return;
    TlutRegion& region = tlut_regions[name];
    region.colors.resize((room + 255) / 256 * 256);
    decode_palette(object->format, object->colors, count, region.colors.data());
    region.row = -1;
    batch.stale = true;
}

void GXSetTexCopySrc(u16 x, u16 y, u16 width, u16 height) { texture_source = {x, y, width, height}; }

void GXSetTexCopyDst(u16 width, u16 height, u32 format, u32) { texture_target = {0, width, height, format}; }

void GXCopyTex(void* texels, u32 clear) {
    texture_target.texels = address_of(texels);
    texture_cache.put(texture_target, screen.copy(texture_source, clear, drawing_size));
}

void GXSetDispCopySrc(u16 x, u16 y, u16 width, u16 height) { display_source = {x, y, width, height}; }

void GXCopyDisp(void* frame_buffer, u32 clear) {
    drawing_size = display_drawing_size();
    std::shared_ptr<GpuPicture> frame = screen.copy(display_source, clear, drawing_size);
    screen.finish(*frame);
    vi_fill_frame_buffer(frame_buffer, std::move(frame));
}

void GXBegin(u32 primitive, u32, u16 vertices) {
    if (!batch.prepare(vertices)) {
        screen.draw();
        batch.prepare(vertices);
    }
    if (primitive == kGXQuads) batch.begin_quads(vertices);
    else batch.begin_strip(vertices);
}
