#include "guest/platform/os.h"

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
