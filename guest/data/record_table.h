#pragma once

#include "runtime/core/call.h"

// The saved plays: ten slots, and room for 4096 blocks of 256 bytes.
constexpr u32 kRecordSlots = 10, kRecordBlocks = 4096, kRecordBlockSize = 256;

// The table as it is saved: the blocks of the used slots, one after the other.
struct RecordImage {
    be_u32 format;  // 0 when nothing was ever saved
    be_u32 block_counts[kRecordSlots];
    u8 data[kRecordBlocks * kRecordBlockSize];
};
static_assert(sizeof(RecordImage) == 0x10002C);

struct RecordTable : Object {
    static constexpr Address kTable = 0x80247BC8;

    struct Record {
        u8 used;
        be_u32 size;
        Ptr<u8> data;

        u32 blocks() const { return (size + (kRecordBlockSize - 1)) / kRecordBlockSize; }
    };

    Record slots[kRecordSlots];

    void construct();
    void* destroy(s32 flag);

    s32 free_blocks();
    u8* slot_data(u32 slot) { return slots[slot].data; }
    u32 slot_blocks(u32 slot) { return slots[slot].blocks(); }
    u32 clear_slot(u32 slot);  // -> whether it held a record
    u32 store(u32 slot, const void* source, u32 size);

    void write_to(RecordImage* image);
    u32 read_from(const RecordImage* image);  // -> whether there was anything to read
    u32 image_size() { return sizeof(RecordImage); }
};
static_assert(sizeof(RecordTable) == 124);

constexpr Global<Ptr<RecordTable>> record_table{0x8039A86C};
