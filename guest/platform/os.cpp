#include "guest/platform/os.h"

#include <chrono>
#include <ctime>
#include <utility>

void OSInitMutex(OSMutex* mutex) { *mutex = {}; }

void OSLockMutex(OSMutex* mutex) {
    u32 self = thread_number(thread_current());
    while (mutex->owner != 0 && mutex->owner != self) thread_sleep(address_of(mutex));
    mutex->owner = self;
    ++mutex->count;
}

void OSUnlockMutex(OSMutex* mutex) {
    if (--mutex->count != 0) return;
    mutex->owner = 0;
    thread_wake(address_of(mutex));
}

void OSInit() {}

s64 OSGetTime() {
    using namespace std::chrono;
    auto now = duration_cast<microseconds>(system_clock::now().time_since_epoch());
    return duration_cast<duration<s64, std::ratio<1, kTicksPerSecond>>>(now).count();
}

void OSTicksToCalendarTime(s64 ticks, OSCalendarTime* calendar) {
    std::time_t seconds = ticks / kTicksPerSecond;
    std::tm local{};
    localtime_r(&seconds, &local);
    *calendar = {local.tm_sec, local.tm_min, local.tm_hour, local.tm_mday, local.tm_mon, local.tm_year + 1900};
}

ButtonCallback OSSetResetCallback(ButtonCallback callback) {
    static ButtonCallback current;
    return std::exchange(current, callback);
}

ButtonCallback OSSetPowerCallback(ButtonCallback callback) {
    static ButtonCallback current;
    return std::exchange(current, callback);
}

void OSRestart(u32) { quit_and_restart(); }
void OSReturnToMenu() { quit(kQuit); }
void OSReturnToDataManager() { quit(kQuit); }
void OSShutdownSystem() { quit(kQuit); }
void os_launch_title(const char*) { quit(kQuit); }
