#pragma once

#include "guest/menus/widget.h"

// A row that chooses one of four texts of two lines: the scores that bring another life.
struct TwoLineChoiceWidget : Widget {
    static constexpr Address kTable = 0x80244CC0;

    Ptr<TextObject> lines[2];
    Ptr<TextObject> left_arrow, right_arrow;
    Ptr<be_s32> value;

    void construct(const char* name, const Vec2i& place, be_s32* value);

    void refresh();
    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(TwoLineChoiceWidget) == 148);
