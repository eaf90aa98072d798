#include "guest/saves/save_tasks.h"

#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_job.h"
#include "guest/saves/save_manager.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <numeric>

namespace {

// A play begins with the size of its head and one of two versions. One bit of them may be damaged. Recordings look like
// such a size now and then, but not like both.
bool is_play(const SavedPlay& play) {
    const u32 version = play.version & 1 ? SavedPlay::kVersion : SavedPlay::kFirstVersion;
    return std::popcount(play.head_size ^ u32(sizeof play)) + std::popcount(play.version ^ version) <= 1;
}

u32 used_blocks(const RecordImage* image) {
    u32 used = sizeof image->data;
    while (used > 0 && image->data[used - 1] == 0) --used;
    return (used + kRecordBlockSize - 1) / kRecordBlockSize;
}

// How many plays the counts lead to, from one to the next and behind the last one. 0: they lead astray.
u32 plays_found(const RecordImage* image, u32 used) {
    u32 plays = 0, block = 0;
    u64 end = 0;  // of the last one, as it says itself
    for (u32 count : image->block_counts) {
        if (count == 0) continue;
        if (count > kRecordBlocks - block) return 0;
        auto* play = reinterpret_cast<const SavedPlay*>(image->data + block * kRecordBlockSize);
        if (!is_play(*play)) return 0;
        end = block + (play->size() + kRecordBlockSize - 1) / kRecordBlockSize;
        block += count;
        ++plays;
    }
    return block >= std::min<u64>(used, end) && block <= std::max<u64>(used, end) ? plays : 0;
}

// One wrong block count would shift all plays behind it. The right one is that with which all of them are found again.
// What a play says of its own size isn't enough: one that was left between two loops lacks a score that it counts.
void mend_block_counts(RecordImage* image) {
    const u32 used = used_blocks(image);
    const u32 counted = std::reduce(std::begin(image->block_counts), std::end(image->block_counts), 0u);
    u32 most = plays_found(image, used), right = 0;
    if (most && counted >= used) return;
    be_u32* wrong = nullptr;
    for (be_u32& count : image->block_counts) {
        const u32 read = count;
        for (u32 blocks = kRecordBlocks + 1; blocks-- > 0;) {
            count = blocks;
            if (u32 plays = plays_found(image, used); plays > most) most = plays, wrong = &count, right = blocks;
        }
        count = read;
    }
    if (wrong) *wrong = right;
}

}  // namespace

// Once the game can't save, its tasks end before they have begun.
void SaveJobTask::construct(SaveCatalog* catalog_, u8* can_save, u32 file, u8 backdrop) {
    FrameworkObject::construct();
    vtable = kTable;
    catalog = catalog_;
    buffer = nullptr;
    if (*can_save == 0) return finish();

    auto write = [&](u32 number, void* source) {
        catalog->files[number].unsaved = 1;
        actions.append(create<SaveWriteJob>(create<SaveDialogHost>(backdrop), catalog, can_save, number, source));
    };
    auto is_due = [&](u32 number) { return number == file || catalog->files[number].unsaved; };
    if (is_due(SaveManager::kData)) write(SaveManager::kData, &save_data);
    if (is_due(SaveManager::kRecords)) {
        buffer = game_new_array(sizeof(RecordImage));
        record_table->write_to(static_cast<RecordImage*>(static_cast<void*>(buffer)));
        write(SaveManager::kRecords, buffer);
    }
}

GUEST_FUNCTION(800AEE30, SaveJobTask::destroy)
void* SaveJobTask::destroy(s32 flag) {
    FrameworkObject::destroy(0);
    game_delete_array(buffer);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800AEEC0, SaveJobTask::step)

void SaveWatchTask::construct(SaveCatalog* catalog_, u8* can_save_) {
    FrameworkObject::construct();
    vtable = kTable;
    next_step = kCheck;
    buffer = nullptr;
    can_save = can_save_;
    catalog = catalog_;
    data_missing = records_missing = 0;
}

GUEST_FUNCTION(800AFAA0, SaveWatchTask::destroy)
void* SaveWatchTask::destroy(s32 flag) {
    FrameworkObject::destroy(0);
    game_delete_array(buffer);
    return TaskNode::destroy(flag);
}

// Each step waits for the job of the one before it.
GUEST_FUNCTION(800AF2B0, SaveWatchTask::step)
void SaveWatchTask::step() {
    bool stops_without_saves = next_step == kReadData || next_step == kTakeData || next_step == kTakeRecords;
    if (stops_without_saves && *can_save == 0) return finish();
    switch (next_step) {
    case kCheck: check(); break;
    case kReadData: read(SaveManager::kData, sizeof(SaveData)); break;
    case kTakeData: take_data(); break;
    case kReadRecords: read(SaveManager::kRecords, sizeof(RecordImage)); break;
    case kTakeRecords: take_records(); break;
    case kWriteData:
        if (data_missing) write(SaveManager::kData);
        break;
    case kWriteRecords:
        if (records_missing) write(SaveManager::kRecords);
        break;
    case kEnd: return finish();
    }
    ++next_step;
}

void SaveWatchTask::check() { actions.append(create<SaveCheckJob>(create<SaveDialogHost>(u8(1)), catalog, can_save)); }

// What the file doesn't bring stays zero.
void SaveWatchTask::read(u32 file, u32 size) {
    game_delete_array(buffer);
    buffer = game_new_array(size);
    std::memset(buffer, 0, size);
    actions.append(create<SaveReadJob>(create<SaveDialogHost>(u8(1)), catalog, can_save, file, buffer));
}

// The mark of a block that was set up can be damaged: such a block still has a size for the screen.
void SaveWatchTask::take_data() {
    auto* data = static_cast<SaveData*>(static_cast<void*>(buffer));
    if (data->screen_width != 0) data->valid = 1;
    data_missing = data->valid == 0;
    if (!data_missing) {
        save_data = *data;
        save_data->bring_into_range();
    }
    note_damage(SaveManager::kData, &save_data);
}

void SaveWatchTask::take_records() {
    auto* image = static_cast<RecordImage*>(static_cast<void*>(buffer));
    auto& counts = image->block_counts;
    if (std::any_of(std::begin(counts), std::end(counts), [](u32 blocks) { return blocks != 0; })) image->format = 1;
    mend_block_counts(image);
    records_missing = !record_table->read_from(image);
    for (u32 slot : times(kRecordSlots)) {
        auto* play = reinterpret_cast<SavedPlay*>(record_table->slot_data(slot));
        if (!play) continue;
        if (is_play(*play)) play->head_size = sizeof *play;
        else record_table->clear_slot(slot);
    }
    auto* taken = static_cast<RecordImage*>(game_new_array(sizeof(RecordImage)));
    record_table->write_to(taken);
    note_damage(SaveManager::kRecords, taken);
    game_delete_array(taken);
}

// A whole file holds what the game would write now, or the zeros that it was made of.
void SaveWatchTask::note_damage(u32 file, const void* taken) {
    SaveFileRecord& record = catalog->files[file];
    auto* read = static_cast<const u8*>(static_cast<const void*>(buffer));
    if (std::memcmp(read, taken, record.size) == 0) return;
    if (std::all_of(read, read + record.size, [](u8 byte) { return byte == 0; })) return;
    OSReport("the game can't take over all that %s holds", record.name);
    record.status = kTakenInPart;
}

void SaveWatchTask::write(u32 file) {
    if (*can_save) actions.append(create<SaveJobTask>(catalog, can_save, file, u8(1)));
}
