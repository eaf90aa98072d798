#pragma once

#include "guest/kernel/vector.h"
#include "guest/platform/contents.h"
#include "runtime/core/call.h"

// The content archives with the game's files. They stay open for the whole run.
struct FileManager : Object {
    static constexpr Address kTable = 0x802460C8;
    static constexpr u32 kFirstContent = 2;

    be_u32 unused[4];
    GuestVector<ContentArchive> archives;
    be_u32 archive_count;

    void* destroy(s32 flag);

    // -> a new block with the unpacked file, or null when there is none; the size is 0 then.
    u8* read_archive_file(s32 content, const char* name, be_u32* size);
};
static_assert(sizeof(FileManager) == 36 && offsetof(FileManager, archives) == 20);

constexpr Global<FileManager> file_manager{0x802D7FA4};

void file_system_static_init();  // opens the archives, before the game's main function
