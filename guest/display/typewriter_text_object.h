#pragma once

#include "guest/display/text_object.h"

// A text that types itself behind a blinking cursor. Then it stays, or fades after its hold time and finishes.
struct TypewriterTextObject : TextObject {
    static constexpr Address kTable = 0x80246330;

    enum Phase : s32 { kWaiting, kTyping, kHolding, kEnded, kStaying = 999 };

    be_u32 length;  // of the text it was made with
    be_s32 phase;
    be_u32 blink;        // 0 to 7; the cursor shows in the first half
    be_u32 typed;        // characters shown
    be_s32 hold_frames;  // 0: for ever
    be_s32 countdown;
    be_s32 letter_delay;  // frames between two letters, less one
    be_f32 opacity;       // fades after the hold time
    be_f32 glow_opacity;  // of a second drawing over the first; none unless someone sets it

    void construct(const char* text, u8 font, DrawTarget* target, s32 hold_frames);

    void draw();  // its update

private:
    void advance();
    void type();
    void fade();
};
static_assert(sizeof(TypewriterTextObject) == 108 && offsetof(TypewriterTextObject, glow_opacity) == 104);
