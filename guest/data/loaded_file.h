#pragma once

#include "runtime/core/call.h"

// A game file, read whole: from the file cache, from a content archive ("3#name") or from the disc. The data goes with
// the record, so callers copy what they keep:
//     LoadedFile file(path);
//     if (!file.data()) return;
struct LoadedFile : Object {
    static constexpr Address kTable = 0x802460D4;

    Ptr<u8> buffer;
    be_u32 length;

    explicit LoadedFile(const char* path) { construct(path); }
    ~LoadedFile() { destroy(-1); }
    LoadedFile(const LoadedFile&) = delete;

    void construct(const char* path);
    void* destroy(s32 flag);

    u8* data() { return buffer; }  // null when the file couldn't be read
    u32 size() { return length; }

private:
    void read_from_disc(const char* path);
};
static_assert(sizeof(LoadedFile) == 12);
