#pragma once

#include "guest/menus/widget.h"

// A row that does something when it is confirmed: the page learns its value.
struct ButtonWidget : Widget {
    static constexpr Address kTable = 0x80245150;

    be_s32 value;

    void construct(const char* name, const Vec2i& place, s32 value, u32 framed);
    s32 input(u32 buttons);
};
static_assert(sizeof(ButtonWidget) == 132);
