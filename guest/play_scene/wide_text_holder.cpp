/*
 * Owns one text object and passes its own position and key on to it before each tick.
 */
#include "guest/play_scene/wide_text_holder.h"

#include "guest/data/text_table.h"
#include "guest/display/wide_text_object.h"

constexpr Constant<f32> kSpeed{0x8039CCB8}, kScale{0x8039CCB8};

void WideTextHolder::construct() {
    DrawObject::construct();
    vtable = kTable;
    text = nullptr;
}

GUEST_FUNCTION(80087860, WideTextHolder::destroy)
void* WideTextHolder::destroy(s32 flag) {
    delete_node(text);
    return TaskNode::destroy(flag);
}

void WideTextHolder::set_message(u32 message) {
    // The old text goes first, so there is one at a time.
    delete_node(text);
    text = create<WideTextObject>(text_get(message), Vec2i{512, 512}, &current_draw_buffer_large, kSpeed);
    text->set_scale(kScale);
}

GUEST_FUNCTION(800877B0, WideTextHolder::step)
void WideTextHolder::step() {
    // The text is used without a test, so set_message must come before the first step.
    text->set_position(get_position());
    text->set_key(get_key());
    text->tick();
}
