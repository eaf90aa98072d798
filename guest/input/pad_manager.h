#pragma once

#include "guest/kernel/hooks.h"
#include "guest/platform/pad.h"

// Reads the older controllers once a frame.
struct PadManager : PostUpdateHook {
    static constexpr Address kTable = 0x80246558, kHookTable = 0x80246568;

    [[no_unique_address]] RetraceHook hook;
    PADStatus ports[4];  // from the hook's tail on
    u8 read_done;

    void construct();
    void* destroy(s32 flag);

    void read_once();  // the controller inputs call it too
    void end_frame();
};
static_assert(sizeof(PadManager) == 72 && offsetof(PadManager, hook) == 12 && offsetof(PadManager, ports) == 22);

constexpr Global<Ptr<PadManager>> pad_manager{0x8039A930};
