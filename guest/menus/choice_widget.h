#pragma once

#include "guest/menus/widget.h"

// A row that chooses one of five texts: the difficulty. Its help text tells about the value.
struct ChoiceWidget : Widget {
    static constexpr Address kTable = 0x80244D78;

    Ptr<TextObject> value_text;
    Ptr<TextObject> left_arrow, right_arrow;
    Ptr<be_s32> value;

    void construct(const char* name, const Vec2i& place, be_s32* value);

    void refresh();
    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(ChoiceWidget) == 144);
