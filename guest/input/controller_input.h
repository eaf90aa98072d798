#pragma once

#include "guest/kernel/lists.h"
#include "guest/platform/kpad.h"

constexpr u32 kHomeButton = 0x80000000;  // of the held word, which joins the buttons of all kinds of controllers

struct RemoteChannel : Object {
    static constexpr Address kTable = 0x8029F004;

    be_u32 held, previous;
    be_u32 repeat_mask;  // buttons that repeat while held
    be_s32 repeat_delay, repeat_interval, repeat_countdown;
    be_f32 pointer_x, pointer_y;
    Ptr<Object> attachment;  // goes with the channel
    u8 unused_a;
    be_f32 left_x, left_y, right_x, right_y;
    be_u32 unused_b;
    KPADStatus status;
};
static_assert(sizeof(RemoteChannel) == 240 && offsetof(RemoteChannel, status) == 64);

// Reads all controllers once a retrace.
struct ControllerInput : TaskNode {
    struct vt : TaskNode::vt {
        using channel = Slot<40, RemoteChannel*(s32 index)>;
    };

    u8 unused[52];

    void construct() { call_address<void, ControllerInput*>(0x800ACA70, this); }
};
static_assert(sizeof(ControllerInput) == 68);
