#pragma once

#include "guest/display/draw_object.h"

struct ImageRect;

// A number in digits of a fixed width.
struct NumberDisplay : DrawObject {
    static constexpr Address kTable = 0x80244218;

    be_s32 value;
    be_s32 cells;
    be_s32 spacing;
    u8 leading_zeros;
    Ptr<const ImageRect> zero;  // the other digits follow it to the right

    void set_value(s32 value_) { value = value_; }
};
static_assert(sizeof(NumberDisplay) == 68);
