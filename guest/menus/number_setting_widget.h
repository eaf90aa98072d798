/*
 * Declares a row that keeps a pointer to the number it changes, so the number must outlive the
 * row, and its own copies of both bounds.
 */
#pragma once

#include "guest/menus/widget.h"

// A number between two others, on a dark bar.
struct NumberSettingWidget : Widget {
    static constexpr Address kTable = 0x80244BB8;

    be_u32 unused[3];
    Ptr<TextObject> value_text;
    Ptr<be_s32> value;
    be_s32 lowest, highest;

    void construct(const char* name, const Vec2i& place, be_s32* value, s32 lowest, s32 highest);

    void refresh();
    s32 input(u32 buttons);
};
static_assert(sizeof(NumberSettingWidget) == 156 && offsetof(NumberSettingWidget, value) == 144);
