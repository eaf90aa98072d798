#pragma once

#include "guest/kernel/lists.h"

struct HookLink;

// What the main loop calls once a pass. Hooks are usually part of a larger object, whose own fields may follow right
// after the byte enabled.
struct FrameHook : Object {
    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
        using run = Slot<12, void()>;
    };

    Ptr<HookLink> link;  // its node in the scheduler's list
    u8 enabled;
};

struct HookLink : TaskNode {
    Ptr<FrameHook> hook;
};
static_assert(sizeof(HookLink) == 20);

void run_hooks(LockedList& hooks);

// For the table of a hook that is part of a larger object: goes on in that object's own method.
//     GUEST_FUNCTION(800BD010, ThroughHook<&RemoteReader::on_retrace>::call)
template<auto method> struct ThroughHook;
template<class R, class T, class... A, R (T::*method)(A...)> struct ThroughHook<method> {
    static R call(FrameHook* hook, A... arguments) {
        auto* whole = reinterpret_cast<T*>(reinterpret_cast<u8*>(hook) - offsetof(T, hook));
        return (whole->*method)(arguments...);
    }
};

// After each wait for the video retrace: controllers are read here.
struct RetraceHook : FrameHook {
    static constexpr Address kTable = 0x8029EE68;

    void construct(u32 at_front, u8 enable);
    void* destroy(s32 flag);
    void enable();
    void disable();
};

// After the game update.
struct PostUpdateHook : FrameHook {
    static constexpr Address kTable = 0x8029EDD8;

    void construct(u32 at_front, u8 enable);
    void* destroy(s32 flag);
};
static_assert(sizeof(RetraceHook) == 12 && sizeof(PostUpdateHook) == 12);
