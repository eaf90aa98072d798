#pragma once

#include "runtime/core/memory.h"
#include "runtime/gx/texture_formats.h"
#include "runtime/gx/vertices.h"

// The console's graphics library. State may be set on any guest thread; drawing and copies belong to the first one.
//
// What the game sets and what never matters isn't here: the vertex functions say themselves what they write, the screen
// has no depth, both sides of everything show, and color and alpha are always written. Nothing has to be waited for,
// because vertices and palettes are taken over at once.

enum GXPrimitive : u32 { kGXQuads = 0x80, kGXTriangleStrip = 0x98 };
enum GXWrap : u32 { kGXClamp, kGXRepeat, kGXMirror };
enum GXFilter : u32 { kGXNearest, kGXLinear };
enum GXTevOp : u32 { kGXModulate = 0, kGXPassColor = 4 };
enum GXProjection : u32 { kGXPerspective, kGXOrthographic };
enum GXBlendType : u32 { kGXBlendNone, kGXBlend, kGXLogic, kGXSubtract };
// clang-format off
enum GXBlendFactor : u32 {
    kGXZero, kGXOne, kGXOtherColor, kGXInverseOtherColor,  // the other side's color
    kGXSourceAlpha, kGXInverseSourceAlpha, kGXTargetAlpha, kGXInverseTargetAlpha
};
// clang-format on

struct GXRenderModeObj {
    be_u32 tv_mode;  // bit 0: not interlaced
    be_u16 width, efb_height, external_height;
    u8 unused_a[14];
    u8 field_rendering;
    u8 antialiasing;
    u8 sample_pattern[12][2];
    u8 vertical_filter[7];
};
static_assert(sizeof(GXRenderModeObj) == 60 && offsetof(GXRenderModeObj, vertical_filter) == 50);

struct GXTexObj {
    Ptr<const void> texels;
    be_u16 width, height;
    be_u32 format;
    u8 wrap_s, wrap_t, min_filter, mag_filter;
    be_u32 tlut;  // the palette region of an indexed texture
    be_u32 unused[3];
};
static_assert(sizeof(GXTexObj) == 32);

struct GXTlutObj {
    Ptr<const be_u16> colors;
    be_u32 format;
    be_u16 entries;
};
static_assert(sizeof(GXTlutObj) == 12);

struct GXTlutRegion {
    be_u32 address;  // in texture memory
    be_u32 entries;
    be_u32 unused[2];
};
static_assert(sizeof(GXTlutRegion) == 16);

struct GXColor {
    u8 r, g, b, a;
};

// Matrices and points for them; a point may be one of the executable's constants.
struct Vec3 {
    be_f32 x, y, z;
};
struct Mtx {
    f32 m[3][4];
};
struct Mtx44 {
    f32 m[4][4];
};

void mtx44_frustum(Mtx44* matrix, f32 top, f32 bottom, f32 left, f32 right, f32 near, f32 far);
void mtx44_ortho(Mtx44* matrix, f32 top, f32 bottom, f32 left, f32 right, f32 near, f32 far);
void mtx_look_at(Mtx* matrix, const Vec3* camera, const Vec3* up, const Vec3* target);

// Set-up and state.

void* GXInit(void* memory, u32 size);
void GXAdjustForOverscan(const GXRenderModeObj* mode, GXRenderModeObj* copy, u16 horizontal, u16 vertical);
void GXSetViewport(f32 x, f32 y, f32 width, f32 height, f32 near, f32 far);
void GXSetViewportJitter(f32 x, f32 y, f32 width, f32 height, f32 near, f32 far, u32 field);
void GXSetScissor(u32 x, u32 y, u32 width, u32 height);
void gx_set_projection(const Mtx44* matrix, u32 type);
void gx_load_position_matrix(const Mtx* matrix, u32 index);
void gx_set_blend_mode(u32 type, u32 source_factor, u32 target_factor, u32 logic);
void GXSetTevOp(u32 stage, u32 op);
void GXSetCopyClear(GXColor color, u32 depth);

// Textures and palettes. Whoever writes texels or a palette calls DCFlushRange before they are drawn.

void DCFlushRange(const void* address, u32 size);
void GXInitTexObj(GXTexObj* object, const void* texels, u16 width, u16 height, u32 format, u32 wrap_s, u32 wrap_t,
                  u32 mipmap);
void GXInitTexObjCI(GXTexObj* object, const void* texels, u16 width, u16 height, u32 format, u32 wrap_s, u32 wrap_t,
                    u32 mipmap, u32 tlut);
void GXInitTexObjLOD(GXTexObj* object, u32 min_filter, u32 mag_filter, f32 min_lod, f32 max_lod, f32 bias,
                     u32 bias_clamp, u32 edge_lod, u32 anisotropy);
void GXInitTexObjFilter(GXTexObj* object, u32 min_filter, u32 mag_filter);
void gx_load_texture_object(const GXTexObj* object, u32 map);  // the object as it is now

void GXInitTlutRegion(GXTlutRegion* region, u32 address, u32 size);
void gx_set_tlut_region_callback(GXTlutRegion* (*region_of)(u32 name));
void gx_init_tlut_object(GXTlutObj* object, const be_u16* colors, u32 format, u16 entries);
void gx_load_tlut(const GXTlutObj* object, u32 name);  // copies the palette: the caller may change it at once

// Copies. What goes out of the screen into a texture shows wherever a texture has these texels.

void GXSetTexCopySrc(u16 x, u16 y, u16 width, u16 height);
void GXSetTexCopyDst(u16 width, u16 height, u32 format, u32 mipmap);
void GXCopyTex(void* texels, u32 clear);
void GXSetDispCopySrc(u16 x, u16 y, u16 width, u16 height);
void GXCopyDisp(void* frame_buffer, u32 clear);

// Vertices: GXBegin, then for each vertex its position, color and texture coordinates.

void GXBegin(u32 primitive, u32 format, u16 vertices);

inline void GXPosition2f32(f32 x, f32 y) {
    Vertex* v = ++vertex_writer.vertex;
    v->x = x;
    v->y = y;
    v->material = vertex_writer.material;
}
inline void GXPosition3s16(s16 x, s16 y, s16) { GXPosition2f32(x, y); }
inline void GXColor1u32(u32 color) { vertex_writer.vertex->color = color; }
inline void GXTexCoord2f32(f32 s, f32 t) {
    vertex_writer.vertex->s = s;
    vertex_writer.vertex->t = t;
}
