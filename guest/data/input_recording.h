#pragma once

#include "runtime/core/call.h"

// The player's buttons, one byte a frame: written while a play is recorded, read back while it is shown.
struct InputRecording : Object {
    static constexpr Address kTable = 0x80247B88;

    be_u32 cursor;  // frames written or read; after pack the size of the packed data
    be_u32 capacity;
    be_u32 length;  // what there is to read
    Ptr<u8> data;
    be_u32 mode;  // kept for the users: 0 shows a play, 1 and 2 record one
    be_u32 packed;
    u8 full;

    void construct(u32 mode, u32 capacity);
    void* destroy(s32 flag);

    void rewind(u32 mode);
    void write_buttons(u32 buttons);
    u32 read_buttons();

    u8 is_full() { return full; }
    u32 at_end() { return cursor >= length; }
    u32 position() { return cursor; }
    u32 is_packed() { return packed; }
    u32 saved_blocks(u32 words);  // 256-byte blocks that a record of it takes, with so many words beside it

    void pack();
    void load(const void* source, u32 size);  // what doesn't fit, or can't be unpacked, leaves nothing to read
    void expand(u32 packed);
};
static_assert(sizeof(InputRecording) == 32);
