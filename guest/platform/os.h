#pragma once

#include "guest/platform/clib.h"
#include "runtime/core/log.h"
#include "runtime/core/loops.h"

// The console's operating system: what the game calls of it.

void OSInit();

template<class... A> void OSReport(const char* format, const A&... arguments) {
    log_line("[OSReport] %s", format_text(format, {arguments...}).c_str());
}
template<class... A> [[noreturn]] void OSPanic(const char* file, s32 line, const char* format, const A&... arguments) {
    fail(kPanic, "[OSPanic] %s (%s:%d)", format_text(format, {arguments...}).c_str(), file, line);
}

struct OSMutex {
    be_u32 owner;  // the number of the thread that holds it; 0: free
    be_u32 count;  // the owner may lock again
    be_u32 reserved[4];
};
static_assert(sizeof(OSMutex) == 24);

void OSInitMutex(OSMutex* mutex);
void OSLockMutex(OSMutex* mutex);
void OSUnlockMutex(OSMutex* mutex);

inline u32 OSGetCurrentThread() { return thread_number(thread_current()); }

struct OSCalendarTime {
    s32 second, minute, hour;
    s32 day;    // 1 to 31
    s32 month;  // 0 to 11
    s32 year;
};
constexpr u32 kTicksPerSecond = 60'750'000;
s64 OSGetTime();  // ticks, going on between the runs
void OSTicksToCalendarTime(s64 ticks, OSCalendarTime* calendar);

// The buttons on the console's case. Closing the window does what the game does when power is pressed (main.cpp).
using ButtonCallback = void (*)();
ButtonCallback OSSetResetCallback(ButtonCallback callback);  // -> the one before, which is dropped
ButtonCallback OSSetPowerCallback(ButtonCallback callback);

// All ways out of the game end the program.
[[noreturn]] void OSRestart(u32 code);  // and start it again
[[noreturn]] void OSReturnToMenu();
[[noreturn]] void OSReturnToDataManager();
[[noreturn]] void OSShutdownSystem();
[[noreturn]] void os_launch_title(const char* path);
