#pragma once

#include "guest/display/text_object.h"

// A text that comes and goes, such as one that asks for a button.
struct BlinkText : TextObject {
    static constexpr Address kTable = 0x80244ED0;

    be_u32 frame;

    void construct(const char* text, u8 font, DrawTarget* target);
    void draw();  // its update
};
static_assert(sizeof(BlinkText) == 76);
