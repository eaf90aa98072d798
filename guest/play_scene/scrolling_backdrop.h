#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/framework_object.h"

// A picture repeated over the whole screen.
struct BackdropTile : DrawObject {
    static constexpr Address kTable = 0x802440A8;

    DrawCommand command;

    void construct(const ImageRect& image);

    void draw();  // its update
};
static_assert(sizeof(BackdropTile) == 108);

// Two of them, which drift at different speeds.
struct ScrollingBackdrop : FrameworkObject {
    static constexpr Address kTable = 0x80243F68;

    Ptr<BackdropTile> layers[2];

    void construct();

    void step();
};
static_assert(sizeof(ScrollingBackdrop) == 120);
