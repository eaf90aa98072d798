#include "guest/data/record_table.h"

#include "guest/kernel/heap.h"
#include "guest/platform/os.h"

#include <cstring>

constexpr Text kReadReport{0x80247BA8}, kSlotReport{0x80247BB8};

namespace {

void put(RecordTable::Record& record, const void* source, u32 size) {
    game_delete(record.data);
    record.data = static_cast<u8*>(game_new_array(size));
    std::memcpy(record.data, source, size);
    record.used = 1;
    record.size = size;
}

}  // namespace

GUEST_FUNCTION(800B4A90, RecordTable::construct)
void RecordTable::construct() {
    vtable = kTable;
    std::memset(slots, 0, sizeof slots);
}

GUEST_FUNCTION(800B4AE0, RecordTable::destroy)
void* RecordTable::destroy(s32 flag) {
    for (Record& record : slots) game_delete(record.data);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800B4B70, RecordTable::free_blocks)
s32 RecordTable::free_blocks() {
    s32 free = kRecordBlocks;
    for (const Record& record : slots)
        if (record.used) free -= s32(record.blocks());
    return free;
}

GUEST_FUNCTION(800B4C30, RecordTable::slot_data)
GUEST_FUNCTION(800B4C40, RecordTable::slot_blocks)
GUEST_FUNCTION(800B4EE0, RecordTable::image_size)

GUEST_FUNCTION(800B4C60, RecordTable::clear_slot)
u32 RecordTable::clear_slot(u32 slot) {
    Record& record = slots[slot];
    if (!record.used) return 0;
    game_delete(record.data);
    record = {};
    return 1;
}

GUEST_FUNCTION(800B4CD0, RecordTable::store)
u32 RecordTable::store(u32 slot, const void* source, u32 size) {
    put(slots[slot], source, size);
    return 1;
}

GUEST_FUNCTION(800B4E20, RecordTable::write_to)
void RecordTable::write_to(RecordImage* image) {
    std::memset(image, 0, sizeof *image);
    image->format = 1;
    u32 position = 0;
    for (u32 i = 0; i < kRecordSlots; ++i) {
        const Record& record = slots[i];
        if (!record.used || position + record.blocks() > kRecordBlocks) continue;
        image->block_counts[i] = record.blocks();
        std::memcpy(image->data + position * kRecordBlockSize, record.data, record.size);
        position += record.blocks();
    }
}

// The counts of a damaged image can lead past its end: what lies before that is taken, the rest left as it was.
GUEST_FUNCTION(800B4D40, RecordTable::read_from)
u32 RecordTable::read_from(const RecordImage* image) {
    if (!image) return 0;
    OSReport(kReadReport, address_of(image));
    if (image->format == 0) return 0;
    u32 position = 0;
    for (u32 i = 0; i < kRecordSlots; ++i) {
        u32 blocks = image->block_counts[i];
        OSReport(kSlotReport, i, blocks, u32(slots[i].size));
        if (blocks > kRecordBlocks - position) break;
        if (blocks == 0) continue;
        put(slots[i], image->data + position * kRecordBlockSize, blocks * kRecordBlockSize);
        position += blocks;
    }
    return 1;
}
