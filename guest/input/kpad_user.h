#pragma once

#include "guest/input/remote_channel.h"
#include "guest/kernel/hooks.h"

// The button word of a plain reader: the same for a remote in either grip and for a Classic Controller.
// clang-format off
enum ReaderButton : u32 {
    kReaderA = 0x1, kReaderB = 0x2, kReaderMinus = 0x4, kReaderPlus = 0x8,
    kReaderRight = 0x10, kReaderLeft = 0x20, kReaderUp = 0x40, kReaderDown = 0x80,
    kReaderR = 0x100, kReaderL = 0x200, kReaderX = 0x400, kReaderY = 0x800,
    kPointerButton = 0x1000,  // the remote points at the screen
    kReaderHome = 0x2000,
};
// clang-format on

// The base of all that provide controller channels. Its hook is for classes that refresh them each retrace: those
// enable it.
struct KpadUser : TaskNode {
    static constexpr Address kTable = 0x8029EFD0, kHookTable = 0x8029EFE4;

    struct vt : TaskNode::vt {
        using channel = Slot<40, RemoteChannel*(s32 index)>;
    };

    RetraceHook hook;
    be_u32 sideways;  // how a plain reader takes the remote's buttons

    void construct(u32 at_front);
    void* destroy(s32 flag);

    void set_sideways(u32 value);
    s32 channel_count();
    RemoteChannel* channel(s32 index);
    void apply_remote_state(RemoteChannel* channel, const RemoteState* state);
};
static_assert(sizeof(KpadUser) == 32 && offsetof(KpadUser, hook) == 16);

void kpad_update(KpadUser* user, s32 channel, RemoteState* state);
