#pragma once

#include "guest/app/texture_object.h"
#include "runtime/core/convert.h"

struct TextureSlot {
    Ptr<TextureObject> texture;  // null: empty
    Ptr<GXTexObj> tex_obj;       // inside the texture
    be_u32 format;               // of a render target
    be_s32 width, height;

    void clear();
    void put(TextureObject* made);  // one without pixels is deleted, and the slot stays empty
};
static_assert(sizeof(TextureSlot) == 20);

// Values of VideoSystem::vertex_format.
enum VertexFormat : u32 { kColoured = 0, kTextured = 1, kTexturedGrid = 2, kNoVertexFormat = 3 };

// Texture slots with fixed users.
enum : u32 { kLayerSlotA = 20, kLayerSlotB = 21, kPlayFieldSlot = 22, kTextureSlots = 32 };

// Owns the video output, the graphics state that all 2D drawing assumes, and the textures that draw commands name.
struct VideoSystem {
    be_u32 frame_buffer_size;
    Ptr<void> fifo_memory;
    Ptr<void> frame_buffers[2];
    Ptr<void> next_frame_buffer;  // filled by the next display copy
    Ptr<GXRenderModeObj> render_mode;
    GXRenderModeObj render_mode_copy;
    Ptr<void> fifo;
    be_u32 tlut_regions_in_use;  // a bit each
    be_u32 vertex_format;        // what the hardware was last told
    be_u32 blend_mode;           // likewise
    be_u32 refresh_rate;         // 50 or 60
    TextureSlot texture_slots[kTextureSlots];

    void construct();

    u32 frames_in(f32 seconds) const { return to_u32(f32(refresh_rate) * seconds); }

    // Each puts a new texture into a slot; the old one is deleted. What can't be loaded leaves the slot empty.
    void load_texture_file(u32 slot, const char* path, u32 tlut_format);
    void load_opaque_texture_file(u32 slot, const char* path);  // direct colour, opaque
    void load_texture_data(u32 slot, const u8* image, u32 tlut_format);
    void load_tpl_texture(u32 slot, const char* path, u32 index);
    void create_texture_target(u32 slot, const TextureSize& size, u32 format);

    s32 acquire_tlut_name();  // the lowest free palette region, or TextureObject::kNoTlut
    void release_tlut_name(u32 name);
};
static_assert(sizeof(VideoSystem) == 744 && offsetof(VideoSystem, texture_slots) == 104);

constexpr Global<Ptr<VideoSystem>> video_system{0x8039A5F0};

void video_begin_frame(VideoSystem* video);
void video_end_frame(VideoSystem* video);
void video_set_viewport(VideoSystem* video);
void video_set_vertex_format(VideoSystem* video, u32 format);
void video_reset_2d_state(VideoSystem* video);  // after someone else has drawn
