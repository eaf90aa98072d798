/*
 * Shows its text for 20 frames and leaves it undrawn for the next 20, counting one frame per draw.
 */
#include "guest/menus/blink_text.h"

constexpr u32 kPeriod = 40;

void BlinkText::construct(const char* text_, u8 font_, DrawTarget* target_) {
    TextObject::construct(text_, font_, target_);
    vtable = kTable;
    frame = 0;
}

GUEST_FUNCTION(8009BE00, BlinkText::draw)
void BlinkText::draw() {
    // The count moves on before the test, so from 0 the first 19 draws show the text, 20 skip it,
    // and after that each phase lasts 20.
    frame = (frame + 1) % kPeriod;
    if (frame < kPeriod / 2) TextObject::draw();
}
