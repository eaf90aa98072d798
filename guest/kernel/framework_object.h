#pragma once

#include "guest/kernel/lists.h"

// The base of most game classes. Each frame it runs its action list, or, when that is empty, its own step; then its
// children. Whatever is in the action list holds the step back until it is done: that is how objects wait.
struct FrameworkObject : TaskNode {
    static constexpr Address kTable = 0x8029ED18;

    struct vt : TaskNode::vt {
        using step = Slot<20, void()>;  // the class's own work of a frame, its update as a rule
    };

    LockedList actions;   // one after the other
    LockedList children;  // all of them, after the step

    void construct();
    void* destroy(s32 flag);

    void run_frame();
    void late_update();
};
static_assert(sizeof(FrameworkObject) == 112 && offsetof(FrameworkObject, children) == 64);
