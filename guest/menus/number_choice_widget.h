#pragma once

#include "guest/menus/widget.h"

// A row that chooses one of four numbers: the lives at the start.
struct NumberChoiceWidget : Widget {
    static constexpr Address kTable = 0x80244D18;

    Ptr<TextObject> left_arrow, right_arrow;
    Ptr<TextObject> value_text;
    Ptr<be_s32> value;  // which of them

    void construct(const char* name, const Vec2i& place, be_s32* value);

    void refresh();
    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(NumberChoiceWidget) == 144);
