#pragma once

#include "runtime/core/memory.h"

// Decides whether a frame runs the game update: the game slows itself down when much is on the screen.
struct FrameTimer {
    be_f32 rate, accumulator;
    u8 skip;
    u8 disabled;

    void construct();
    void set_rate(f32 rate);
    void disable();
    void enable();
    u8 is_disabled();
    u8 skip_update();
    void advance();
};
static_assert(sizeof(FrameTimer) == 12);

constexpr Global<Ptr<FrameTimer>> frame_timer{0x8039A5DC};
