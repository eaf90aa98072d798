#pragma once

#include "guest/kernel/hooks.h"

// Owns the main loop's hooks.
struct Scheduler {
    u8 unused_a[16];
    u8 skip_once;  // the next pass only waits for the retrace
    u8 unused_b[51];
    LockedList pre_update_hooks;
    LockedList post_update_hooks;
    LockedList retrace_hooks;
    u8 unused_c[84];

    void construct();
};
static_assert(sizeof(Scheduler) == 296 && offsetof(Scheduler, pre_update_hooks) == 68);

constexpr Global<Ptr<Scheduler>> scheduler{0x8039A9C4};
constexpr Global<be_u32> main_thread{0x8039A9C0};

Scheduler* scheduler_create();

// One pass a video retrace: hooks, the application's two methods, hooks, the wait. Returns when the application is
// gone or has stopped running, which doesn't happen in play.
void main_loop(Scheduler* scheduler, TaskNode* app);
