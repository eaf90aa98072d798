/*
 * Keeps one text child and passes its own position and key on to it. set_message() replaces the
 * child, and step() ticks it.
 */
#include "guest/display/wide_text_holder.h"

#include "guest/data/text_table.h"
#include "guest/display/wide_text_object.h"

void WideTextHolder::construct() {
    DrawObject::construct();
    vtable = kTable;
    text = nullptr;
}

GUEST_FUNCTION(80087860, WideTextHolder::destroy)
GUEST_FUNCTION(8009C650, WideTextHolder::destroy)
void* WideTextHolder::destroy(s32 flag) {
    delete_node(text);
    return TaskNode::destroy(flag);
}

void WideTextHolder::set_message(u32 message, DrawTarget* target, f32 speed, f32 scale) {
    // The holder owns the text; the old one must go before the pointer is overwritten.
    delete_node(text);
    text = create<WideTextObject>(text_get(message), Vec2i{512, 512}, target, speed);
    text->set_scale(scale);
}

GUEST_FUNCTION(800877B0, WideTextHolder::step)
GUEST_FUNCTION(8009C5A0, WideTextHolder::step)
void WideTextHolder::step() {
    if (!text) return;
    // Copied on each step because the child draws from its own values, so moving the holder moves
    // the text.
    text->set_position(get_position());
    text->set_key(get_key());
    text->tick();
}
