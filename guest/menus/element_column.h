#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/framework_object.h"

// Owns drawables that stand below each other. Nothing makes one, but the game's tables know it.
struct ElementColumn : FrameworkObject {
    static constexpr Address kTable = 0x802452E0;

    Ptr<Ptr<DrawObject>> elements;
    be_u32 count;

    void* destroy(s32 flag);
    void update();
};
static_assert(sizeof(ElementColumn) == 120);
