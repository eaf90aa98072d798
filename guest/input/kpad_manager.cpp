/*
 * Starts the remote library once and keeps the latest record of four channels. on_retrace reads
 * them at the first call and sets read_done, which turns further calls away until on_post_update
 * clears it.
 */
#include "guest/input/kpad_manager.h"

#include "guest/kernel/heap.h"

namespace {

constexpr Global<u8> kpad_started{0x8039A9D8};

void* wpad_heap_alloc(u32 size) { return heap_b_alloc(size); }

u32 wpad_heap_free(void* block) {
    heap_b_free(block);
    return 1;
}

}  // namespace

GUEST_FUNCTION(800BC0D0, wpad_heap_alloc)
GUEST_FUNCTION(800BC0E0, wpad_heap_free)

void kpad_start() {
    if (kpad_started) return;
    kpad_started = 1;
    // The library gets its memory from heap B through these two functions, given by their guest
    // addresses, so they are registered before KPADInit.
    WPADRegisterAllocator(0x800BC0D0, 0x800BC0E0);
    KPADInit();
    kpad_manager = create<KpadManager>();
}

void KpadManager::construct() {
    PostUpdateHook::construct(0, 1);
    hook.construct(0, 1);
    vtable = kTable;
    hook.vtable = kHookTable;
}

GUEST_FUNCTION(800BCF80, KpadManager::destroy)
GUEST_FUNCTION(800BD040, ThroughHook<&KpadManager::destroy>::call)
void* KpadManager::destroy(s32 flag) {
    hook.destroy(0);
    return PostUpdateHook::destroy(flag);
}

GUEST_FUNCTION(800BBF50, KpadManager::on_retrace)
GUEST_FUNCTION(800BD030, ThroughHook<&KpadManager::on_retrace>::call)
void KpadManager::on_retrace() {
    if (read_done) return;
    read_done = 1;
    for (u32 i : times(4u)) {
        KPADStatus record;
        // The read goes to a local first, so a failed one leaves the stored record whole.
        if (KPADRead(s32(i), &record, 1) == 1) records[i] = record;
    }
}

GUEST_FUNCTION(800BBF40, KpadManager::on_post_update)
void KpadManager::on_post_update() { read_done = 0; }

GUEST_FUNCTION(800AC3A0, wpad_disconnect_others)
void wpad_disconnect_others() {
    for (s32 channel : {1, 2, 3}) WPADDisconnect(channel);
}
