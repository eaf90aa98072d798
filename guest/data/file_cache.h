#pragma once

#include "guest/kernel/map.h"
#include "runtime/core/call.h"

// Files that were read ahead of time, by the paths under which the game asks for them. Nothing is ever replaced.
struct FileCache : Object {
    static constexpr Address kTable = 0x802460B0;

    struct File {
        Ptr<u8> data;  // in heap B; null: it couldn't be read or kept, so each load goes to its source
        be_u32 size;
    };

    GuestMap<GameString, File> files;
    be_u32 total_size;

    void construct();
    void* destroy(s32 flag);

    u32 add(const char* path);  // -> 0 when it is there already
};
static_assert(sizeof(FileCache) == 24 && sizeof(GuestMap<GameString, FileCache::File>::Node) == 32);

constexpr Global<Ptr<FileCache>> file_cache{0x8039A868};  // null before the play scene exists
