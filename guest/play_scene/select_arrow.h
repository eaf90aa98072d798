#pragma once

#include "guest/display/draw_object.h"

// Shows that there are more choices on its side, and glows.
struct SelectArrow : DrawObject {
    static constexpr Address kTable = 0x80243EE8;

    be_u32 phase;  // of the glow, in degrees

    void construct();

    void draw();  // its update
};
static_assert(sizeof(SelectArrow) == 52);
