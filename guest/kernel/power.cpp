/*
 * Ends the running game. Restart, return to the menu and shutdown take nand_mutex first and keep
 * it, since the system call after it doesn't come back; nand_mutex_init must have run before.
 */
#include "guest/kernel/power.h"

#include "guest/platform/pad.h"

namespace {

// Waits for a save in progress.
void keep_flash_memory() {
    // Tested before the lock, so after a failure the game panics instead of waiting.
    if (g_flash_error_byte) OSPanic("power", __LINE__, "the flash memory has failed");
    OSLockMutex(&nand_mutex);
}

}  // namespace

GUEST_FUNCTION(800C2710, nand_mutex_init)
void nand_mutex_init() { OSInitMutex(&nand_mutex); }

GUEST_FUNCTION(800C2580, system_restart)
void system_restart(u32 code) {
    keep_flash_memory();
    PADRecalibrate(0xF0000000);
    OSRestart(code);
}

GUEST_FUNCTION(800C2610, system_return_to_menu)
void system_return_to_menu() {
    keep_flash_memory();
    OSReturnToMenu();
}

GUEST_FUNCTION(800C2680, system_shutdown)
void system_shutdown() {
    keep_flash_memory();
    OSShutdownSystem();
}

GUEST_FUNCTION(800C26F0, system_launch_path)
void system_launch_path(GameString* path) { os_launch_title(path->c_str()); }
