/*
 * Texts are scaled, centred on a point and shown, then given to an owner as its children. The
 * timed kind also queues actions that finish the owner after its text has gone.
 */
#include "guest/stage_play/captions.h"

#include "guest/display/typewriter_text_object.h"
#include "guest/kernel/delegate.h"

namespace {

constexpr Constant<f32> kScale{0x8039CB60}, kMiddle{0x8039CB64};
constexpr Text kTimedCaption{0x80398C14};
constexpr s32 kTimedCaptionHold = 60;

void place_caption(TextObject* text, f32 y) {
    text->set_scale(kScale, kScale);
    // Half the size, so subtracting it centres the text: with a middle of 320 and half.x of 50, it
    // starts at 270.
    Vec2 half = text->layout();  // at this scale
    text->set_position(Vec2{kMiddle - half.x, y - half.y});
    text->set_key(1);
    text->show();
}

// A caption that ends its owner when it has been read.
void show_timed_caption(FrameworkObject* owner) {
    auto* text = create<TypewriterTextObject>(kTimedCaption, kLargeFont, &current_draw_buffer_small, kTimedCaptionHold);
    place_caption(text, kCaptionY);
    // A list of its own lets the first action below notice when the text is gone.
    LockedList* captions = make_parallel_list(0);
    captions->append(text);
    owner->children.append(captions);
    owner->actions.append_all({wait_until_empty(captions), wait(15), finish_later(owner)});
}

}  // namespace

TextObject* add_caption(FrameworkObject* owner, TextObject* text, f32 y) {
    place_caption(text, y);
    owner->children.append(text);
    return text;
}

GUEST_FUNCTION(8007B520, show_timed_caption)
GUEST_FUNCTION(8007B7A0, TaskNode::nothing)
