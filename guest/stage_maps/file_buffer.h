#pragma once

#include "runtime/core/call.h"

// The picture of an uncompressed bitmap file, as the file has it: the bottom row first. Rows aren't padded, so their
// length must be a multiple of 4 bytes.
struct FileBuffer : Object {
    static constexpr Address kTable = 0x8024376C;

    be_u32 bits_per_pixel;  // 0: there is no such picture
    be_u32 width, height;
    Ptr<u8> pixels;
    Ptr<u8> palette;  // 4 bytes a colour: blue, green, red, nothing

    explicit FileBuffer(const char* path) { construct(path); }
    ~FileBuffer() { destroy(-1); }
    FileBuffer(const FileBuffer&) = delete;

    void construct(const char* path);
    void* destroy(s32 flag);
};
static_assert(sizeof(FileBuffer) == 24);
