#include "guest/app/render_passes.h"

#include "guest/app/command_renderer.h"

#include "runtime/core/loops.h"

namespace {

constexpr u16 kTargetWidth = 640, kTargetHeight = 480;
constexpr Constant<f32> kTargetWidthF{0x8039B634}, kTargetHeightF{0x8039B638};
constexpr Constant<f32> kNear{0x8039B5F0}, kFar{0x8039B5F4};

}  // namespace

GUEST_FUNCTION(8000A400, render_pass)
void render_pass(VideoSystem* video, DrawCommandBuffer* buffer) {
    buffer->sort();
    for (u32 i : times(buffer->count)) {
        be_u32* record = buffer->index[i].record;
        if (*record == DrawCommandBuffer::kCommand) render_draw_command(video, reinterpret_cast<DrawCommand*>(record + 1));
        else if (*record == DrawCommandBuffer::kRect) draw_fill_rect(video, reinterpret_cast<FillRect*>(record + 1));
    }
}

GUEST_FUNCTION(8000A4F0, render_pass_with_copy)
void render_pass_with_copy(VideoSystem* video, DrawCommandBuffer* buffer, TextureSlot* target) {
    if (!target->texture) return;
    const GXRenderModeObj& mode = *video->render_mode;
    bool other_height = mode.efb_height != kTargetHeight;
    if (other_height) {
        GXSetViewport(kNear, kNear, kTargetWidthF, kTargetHeightF, kNear, kFar);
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
