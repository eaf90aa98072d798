#pragma once

#include "guest/kernel/strings.h"
#include "guest/platform/os.h"

// Leaving the game. A save in progress is finished first: all of these take its mutex.

constexpr Global<OSMutex> nand_mutex{0x802E9308};
constexpr Global<u8> g_flash_error_byte{0x8039A9E0};  // set after a fatal result of the flash memory

void nand_mutex_init();
[[noreturn]] void system_restart(u32 code);
[[noreturn]] void system_return_to_menu();
[[noreturn]] void system_shutdown();
[[noreturn]] void system_launch_path(GameString* path);
