#pragma once

#include "guest/platform/kpad.h"

// What a reader makes of one controller in one frame.
struct RemoteState {
    be_u32 buttons;
    be_f32 pointer_x, pointer_y;  // on the screen; only while kPointerButton is in buttons
    be_u32 unused;
    KPADStatus status;
    be_f32 left_x, left_y, right_x, right_y;  // the sticks; down is positive
};
static_assert(sizeof(RemoteState) == 208 && offsetof(RemoteState, left_x) == 192);

// One controller as the game reads it: what is held, and what was held the frame before.
struct RemoteChannel : Object {
    static constexpr Address kTable = 0x8029F004;

    be_u32 held, previous;
    be_u32 repeat_mask;                                      // buttons that repeat while held
    be_s32 repeat_delay, repeat_interval, repeat_countdown;  // in frames
    be_f32 pointer_x, pointer_y;
    Ptr<Object> attachment;  // goes with the channel
    u8 unused_a;
    be_f32 left_x, left_y, right_x, right_y;
    be_u32 unused_b;
    KPADStatus status;

    void construct();
    void* destroy(s32 flag);

    u32 pressed() const { return held & ~previous; }
};
static_assert(sizeof(RemoteChannel) == 240 && offsetof(RemoteChannel, status) == 64);

constexpr Constant<f32> kStickAtRest{0x8039CFA8};

void remote_state_from_kpad(RemoteChannel* channel, const RemoteState* state);
