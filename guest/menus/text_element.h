#pragma once

#include "guest/display/wide_text_object.h"
#include "guest/kernel/framework_object.h"

// A message about the middle of the screen, narrowed when it is too wide.
struct TextElement : FrameworkObject {
    static constexpr Address kTable = 0x802453A0;

    Ptr<WideTextObject> text;  // one of the children

    void construct(const GameString& text, s32 key, u32 backdrop);  // with a backdrop, the rest of the screen is dimmed
    WideTextObject* shown_text() { return text; }
};
static_assert(sizeof(TextElement) == 116);

// Puts a text about the middle of the screen's width, narrowed when it is too wide.
void centre_text(WideTextObject* text, f32 middle_y);

constexpr s32 kMessageKey = -150;  // of messages and questions: in front of the black that fades a screen out

// What dims the screen behind them.
DrawObject* make_backdrop(s32 key);
