/*
 * Two draw buffers are copied once, at construction, and the copies are put into the current
 * buffers at each draw. The wreck is an ordinary child model that goes on moving over them.
 */
#include "guest/stage_play/freeze_frame.h"

#include "guest/display/model_instance.h"

namespace {

constexpr Constant<f32> kNoShift{0x8039CB78}, kScale{0x8039CB60}, kSpeed{0x8039CB74};

constexpr s32 kWreckAnimation = 53, kWreckKey = 5;

}  // namespace

// The caller owns the copy and has to destroy it.
DrawCommandBuffer* frozen_copy(DrawCommandBuffer* source) {
    constexpr u32 kSize = 0x80000;
    auto* copy = create<DrawCommandBuffer>(kSize);
    source->copy_into(copy, {kNoShift, kNoShift});
    copy->sort();
    return copy;
}

void FreezeFrame::construct(const Vec2& ship) {
    FrameworkObject::construct();
    vtable = kTable;
    field = frozen_copy(draw_buffer_other_large());
    displays = frozen_copy(draw_buffer_other_small());
    wreck = create<ModelInstance>(0u);
    wreck->set_key(kWreckKey);
    wreck->set_scale(kScale);
    wreck->play(kWreckAnimation, kStopAtEnd, 0, kSpeed);
    wreck->set_position(ship);
    children.append(wreck);
}

GUEST_FUNCTION(8007B450, FreezeFrame::destroy)
void* FreezeFrame::destroy(s32 flag) {
    // The copies aren't among the children, so they have to be destroyed here. The wreck is a
    // child and is left to the base class.
    for (DrawCommandBuffer* buffer : {field, displays}) buffer->destroy(1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8007B3D0, FreezeFrame::draw)
void FreezeFrame::draw() {
    field->copy_into(current_draw_buffer_large, {kNoShift, kNoShift});
    displays->copy_into(current_draw_buffer_small, {kNoShift, kNoShift});
}
