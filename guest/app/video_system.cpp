#include "guest/app/video_system.h"

#include "guest/kernel/heap.h"
#include "guest/platform/os.h"
#include "guest/platform/vi.h"

namespace {

enum TvFormat : u32 { kNtsc = 0, kPal = 1, kMpal = 2, kEurgb60 = 5 };

// Render modes: NTSC and MPAL, each interlaced and progressive, PAL, and the two of EURGB60.
constexpr Table<GXRenderModeObj> kRenderModes{0x802AF238};

// The plane z = 0 as seen by the camera: the screen's middle is the origin.
constexpr Constant<f32> kTop{0x8039B600}, kBottom{0x8039B604}, kLeft{0x8039B608}, kRight{0x8039B60C};
constexpr Constant<f32> kNearPlane{0x8039B610}, kFarPlane{0x8039B614};
constexpr Global<Vec3> camera_position{0x802304C0}, camera_up{0x802304CC};

constexpr Constant<f32> kZero{0x8039B5F0}, kUnit{0x8039B5F4};
constexpr Text kSourceFile{0x803985CC}, kUnknownTvFormat{0x8023C238};

constexpr Global<u8> release_black_screen{0x803985C8};  // the first finished frame ends the black of the start
constexpr Global<GXTlutRegion[32]> tlut_regions{0x802D60D8};

constexpr u32 kFifoSize = 256 << 10;

GXTlutRegion* video_tlut_region_callback(u32 name) { return &tlut_regions[name]; }

const GXRenderModeObj& render_mode_of(u32 tv_format) {
    u32 progressive = VIGetScanMode() == 2;
    switch (tv_format) {
    case kNtsc: return kRenderModes[progressive];
    case kMpal: return kRenderModes[2 + progressive];
    case kPal: return kRenderModes[4];
    case kEurgb60: return kRenderModes[5 + progressive];
    }
    OSPanic(kSourceFile, 399, kUnknownTvFormat);
}

void video_select_render_mode(VideoSystem* video) {
    u32 format = VIGetTvFormat();
    if (format == kPal) video->refresh_rate = 50;
    GXAdjustForOverscan(&render_mode_of(format), &video->render_mode_copy, 0, 0);
    video->render_mode = &video->render_mode_copy;
}

}  // namespace

GUEST_FUNCTION(80008BA0, video_tlut_region_callback)
GUEST_FUNCTION(80008D80, video_select_render_mode)

void video_set_viewport(VideoSystem* video) {
    const GXRenderModeObj& mode = *video->render_mode;
    if (!mode.field_rendering) GXSetViewport(kZero, kZero, mode.width, mode.efb_height, kZero, kUnit);
    else GXSetViewportJitter(kZero, kZero, mode.width, mode.efb_height, kZero, kUnit, VIGetNextField());
}

GUEST_FUNCTION(800089C0, video_reset_2d_state)
void video_reset_2d_state(VideoSystem* video) {
    const GXRenderModeObj& mode = *video->render_mode;
    GXSetViewport(kZero, kZero, mode.width, mode.efb_height, kZero, kUnit);
    GXSetScissor(0, 0, mode.width, mode.efb_height);
    GXSetDispCopySrc(0, 0, mode.width, mode.efb_height);

    Mtx44 projection;
    mtx44_frustum(&projection, kTop, kBottom, kLeft, kRight, kNearPlane, kFarPlane);
    gx_set_projection(&projection, kGXPerspective);
    Mtx camera;
    Vec3 middle{0, 0, 0};
    mtx_look_at(&camera, &camera_position, &camera_up, &middle);
    gx_load_position_matrix(&camera, 0);

    video->blend_mode = 0;
    gx_set_blend_mode(kGXBlend, kGXSourceAlpha, kGXInverseSourceAlpha, 0);
    video->vertex_format = kNoVertexFormat;
}

static void video_init(VideoSystem* video) {
    video->tlut_regions_in_use = 0;
    VIInit();
    video_select_render_mode(video);
    const GXRenderModeObj& mode = *video->render_mode;
    video->frame_buffer_size = ((mode.width + 15u) & 0xFFF0) * mode.external_height * 2;
    for (auto& buffer : video->frame_buffers) buffer = game_new_array(video->frame_buffer_size);
    video->fifo_memory = game_new_array(kFifoSize);
    video->fifo = GXInit(video->fifo_memory, kFifoSize);
    for (u32 i : times(32u)) GXInitTlutRegion(&tlut_regions[i], 0xC0000 + 0x2000 * i, 16);
    gx_set_tlut_region_callback(video_tlut_region_callback);

    GXSetCopyClear({0, 0, 0, 0}, 0);
    video_reset_2d_state(video);
    GXCopyDisp(video->frame_buffers[1], 1);

    VIConfigure(&mode);
    VISetNextFrameBuffer(video->frame_buffers[0]);
    video->next_frame_buffer = video->frame_buffers[1];
    VIFlush();
    VIWaitForRetrace();
    if (mode.tv_mode & 1) VIWaitForRetrace();
}
GUEST_FUNCTION(800086C0, video_init)

GUEST_FUNCTION(80008120, VideoSystem::construct)
void VideoSystem::construct() {
    refresh_rate = 60;
    for (TextureSlot& slot : texture_slots) slot = {};
    video_system = this;
    video_init(this);
}

GUEST_FUNCTION(80008560, video_begin_frame)
void video_begin_frame(VideoSystem* video) { video_set_viewport(video); }

GUEST_FUNCTION(80008620, video_end_frame)
void video_end_frame(VideoSystem* video) {
    GXCopyDisp(video->next_frame_buffer, 1);
    VISetNextFrameBuffer(video->next_frame_buffer);
    if (release_black_screen) {
        VISetBlack(0);
        release_black_screen = 0;
    }
    VIFlush();
    video->next_frame_buffer = video->frame_buffers[video->next_frame_buffer == video->frame_buffers[0]];
}

void TextureSlot::clear() {
    if (texture) texture->call<TextureObject::vt::destroy>(1);
    *this = {};
}

void TextureSlot::put(TextureObject* made) {
    if (!made->pixels) {
        made->call<TextureObject::vt::destroy>(1);
        return;
    }
    texture = made;
    tex_obj = &made->tex_obj;
    width = s32(made->width), height = s32(made->height);
}

// The old texture goes first: there are just as many palette regions as slots. Slot numbers come from the game's files.
static TextureSlot* emptied_slot(VideoSystem* video, u32 slot, const char* content) {
    if (slot >= kTextureSlots) {
        OSReport("there is no texture slot %u for %s", slot, content);
        return nullptr;
    }
    video->texture_slots[slot].clear();
    return &video->texture_slots[slot];
}

static TextureObject* new_texture() { return static_cast<TextureObject*>(game_new(sizeof(TextureObject))); }

GUEST_FUNCTION(80008240, VideoSystem::load_texture_file)
void VideoSystem::load_texture_file(u32 slot, const char* path, u32 tlut_format) {
    TextureSlot* target = emptied_slot(this, slot, path);
    if (target) target->put(new_texture()->construct_from_file(path, tlut_format, 0));
}

GUEST_FUNCTION(80008310, VideoSystem::load_opaque_texture_file)
void VideoSystem::load_opaque_texture_file(u32 slot, const char* path) {
    TextureSlot* target = emptied_slot(this, slot, path);
    if (target) target->put(new_texture()->construct_from_file(path, kRawPalette, 1));
}

GUEST_FUNCTION(80008170, VideoSystem::load_texture_data)
void VideoSystem::load_texture_data(u32 slot, const u8* image, u32 tlut_format) {
    TextureSlot* target = emptied_slot(this, slot, "a built-in picture");
    if (target) target->put(new_texture()->construct_from_image(image, tlut_format, 0));
}

GUEST_FUNCTION(800083D0, VideoSystem::load_tpl_texture)
void VideoSystem::load_tpl_texture(u32 slot, const char* path, u32 index) {
    TextureSlot* target = emptied_slot(this, slot, path);
    if (!target) return;
    TextureObject* texture = new_texture()->construct_empty();
    texture->load_tpl(path, index);
    target->put(texture);
}

GUEST_FUNCTION(80008490, VideoSystem::create_texture_target)
void VideoSystem::create_texture_target(u32 slot, const TextureSize& size, u32 format) {
    TextureSlot* target = emptied_slot(this, slot, "a captured picture");
    if (!target) return;
    target->put(new_texture()->construct_target(size, format));
    target->format = format;
}

GUEST_FUNCTION(80008EB0, VideoSystem::acquire_tlut_name)
s32 VideoSystem::acquire_tlut_name() {
    u32 name = u32(std::countr_one(u32(tlut_regions_in_use)));
    if (name == 32) return TextureObject::kNoTlut;
    tlut_regions_in_use |= 1u << name;
    return s32(name);
}

GUEST_FUNCTION(80008EF0, VideoSystem::release_tlut_name)
void VideoSystem::release_tlut_name(u32 name) {
    if (name < 32) tlut_regions_in_use &= ~(1u << name);
}
