#pragma once

#include "guest/display/draw_object.h"

struct WideTextObject;

// Holds a place for a text that is made anew each time it changes, and so types itself again.
struct WideTextHolder : DrawObject {
    static constexpr Address kTable = 0x80243FA8;

    Ptr<WideTextObject> text;

    void construct();
    void* destroy(s32 flag);

    void set_message(u32 message, DrawTarget* target, f32 speed, f32 scale);
    void step();  // its update
};
static_assert(sizeof(WideTextHolder) == 52);
