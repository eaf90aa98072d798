#include "guest/app/render_passes.h"

#include "guest/app/command_renderer.h"

#include "runtime/core/loops.h"

namespace {

constexpr u16 kTargetWidth = 640, kTargetHeight = 480;
constexpr Constant<f32> kZero{0x8039B5F0}, kUnit{0x8039B5F4};
constexpr Constant<f32> kViewWidth{0x8039B634}, kViewHeight{0x8039B638};

}  // namespace

GUEST_FUNCTION(8000A400, render_pass)
void render_pass(VideoSystem* video, DrawCommandBuffer* buffer) {
    buffer->sort();
    for (u32 i : times(buffer->count)) {
        be_u32* record = buffer->index[i].record;
        void* payload = record + 1;
        if (*record == DrawCommandBuffer::kCommand) render_draw_command(video, static_cast<DrawCommand*>(payload));
        else if (*record == DrawCommandBuffer::kRect) draw_fill_rect(video, static_cast<FillRect*>(payload));
    }
}

GUEST_FUNCTION(8000A4F0, render_pass_with_copy)
void render_pass_with_copy(VideoSystem* video, DrawCommandBuffer* buffer, TextureSlot* target) {
    if (!target->texture) return;
    const GXRenderModeObj& mode = *video->render_mode;
    bool other_height = mode.efb_height != kTargetHeight;
    if (other_height) {
        GXSetViewport(kZero, kZero, kViewWidth, kViewHeight, kZero, kUnit);
        GXSetScissor(0, 0, kTargetWidth, kTargetHeight);
    }
    render_pass(video, buffer);

    GXSetTexCopySrc(0, 0, kTargetWidth, kTargetHeight);
    GXSetTexCopyDst(kTargetWidth, kTargetHeight, target->format, 0);
    GXCopyTex(target->texture->pixels, 1);
    if (other_height) {
        video_set_viewport(video);
        GXSetScissor(0, 0, mode.width, mode.efb_height);
    }
}
