/*
 * Reads the four controller ports on the first read_once after an end_frame; read_done makes later
 * calls return at once, so callers in between see the same samples.
 */
#include "guest/input/pad_manager.h"

void PadManager::construct() {
    PostUpdateHook::construct(0, 1);
    hook.construct(0, 1);
    vtable = kTable;
    hook.vtable = kHookTable;
}

GUEST_FUNCTION(800ADC30, PadManager::destroy)
GUEST_FUNCTION(800ADD00, ThroughHook<&PadManager::destroy>::call)
void* PadManager::destroy(s32 flag) {
    hook.destroy(0);
    return PostUpdateHook::destroy(flag);
}

GUEST_FUNCTION(800ACA20, PadManager::read_once)
GUEST_FUNCTION(800ADCF0, ThroughHook<&PadManager::read_once>::call)
void PadManager::read_once() {
    if (read_done) return;
    read_done = 1;
    PADRead(ports);
    // Works in place on the fresh values, so it has to follow the read.
    pad_clamp_sticks(ports, 0);
}

GUEST_FUNCTION(800ACA10, PadManager::end_frame)
void PadManager::end_frame() { read_done = 0; }
