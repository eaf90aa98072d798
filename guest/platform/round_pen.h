#pragma once

#include "runtime/core/types.h"

#include <initializer_list>
#include <string_view>

// Lines and letters drawn with a round pen, sharp at any size of the window. A thick line is a button, a single point a
// disc.

struct PenPoint {
    f32 x, y;
};

struct RoundPen {
    u32 color;     // red in the high byte, opacity in the lowest
    f32 softness;  // how far the edges fade, on both sides: half a pixel is sharp

    void line(std::initializer_list<PenPoint> points, f32 radius) const;

    // Around a place in the middle. There are the letters that the HOME menu needs.
    void text(std::string_view text, PenPoint middle, f32 height) const;
};
