#pragma once

#include "guest/kernel/hooks.h"
#include "guest/platform/kpad.h"

// Reads the remotes once a frame for all who want to know. A channel that gives no record keeps its last one.
struct KpadManager : PostUpdateHook {
    static constexpr Address kTable = 0x8029EF48, kHookTable = 0x8029EF58;

    RetraceHook hook;
    KPADStatus records[4];
    u8 read_done;
    u8 unused[7];

    void construct();
    void* destroy(s32 flag);

    void on_retrace();  // the readers call it too: whoever comes first in a frame has the remotes read
    void on_post_update();
};
static_assert(sizeof(KpadManager) == 736 && offsetof(KpadManager, records) == 24);

constexpr Global<Ptr<KpadManager>> kpad_manager{0x8039A9D4};

void kpad_start();  // once; later calls do nothing
void wpad_disconnect_others();
