#pragma once

#include "guest/display/draw_object.h"

// A drawable rectangle of one colour: bars, panels, and what covers the screen when it fades.
struct RectObject : DrawObject {
    static constexpr Address kTable = 0x80246138;

    FillRect rect;  // its place and colour are the drawable's each time it is drawn
    Ptr<DrawTarget> target;

    void construct(const Vec2i& position, const Vec2i& size, Rgba colour, DrawTarget* target = nullptr);

    void draw();  // its update
};
static_assert(sizeof(RectObject) == 72 && offsetof(RectObject, target) == 68);
