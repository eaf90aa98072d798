#pragma once

#include "runtime/core/loops.h"

// The console's operating system: what the game calls of it.

struct OSMutex {
    be_u32 owner;  // the number of the thread that holds it; 0: free
    be_u32 count;  // the owner may lock again
    be_u32 reserved[4];
};
static_assert(sizeof(OSMutex) == 24);

void OSInitMutex(OSMutex* mutex);
void OSLockMutex(OSMutex* mutex);
void OSUnlockMutex(OSMutex* mutex);
