#pragma once

#include "guest/display/draw_object.h"

// A number in digits of a fixed width.
struct NumberDisplay : DrawObject {
    static constexpr Address kTable = 0x80244218;

    be_s32 value;
    be_s32 cells;
    be_s32 spacing;             // between them, in texels
    u8 leading_zeros;           // else their cells stay empty
    Ptr<const ImageRect> zero;  // the other digits follow it to the right

    void construct(const ImageRect* zero, s32 cells, u8 leading_zeros);

    void set_value(s32 value_) { value = value_; }

    void draw();  // its update
};
static_assert(sizeof(NumberDisplay) == 68 && offsetof(NumberDisplay, zero) == 64);
