#pragma once

#include "guest/kernel/framework_object.h"

struct SaveCatalog;

// Saves one file, and the other if that is still unsaved. Its jobs stand in its actions.
struct SaveJobTask : FrameworkObject {
    static constexpr Address kTable = 0x80246968;

    Ptr<SaveCatalog> catalog;
    Ptr<void> buffer;  // what is saved, when the task made it

    void construct(SaveCatalog* catalog, u8* can_save, u32 file, u8 backdrop);
    void* destroy(s32 flag);
    void step() { finish(); }
};
static_assert(sizeof(SaveJobTask) == 120);

// The saved data at the game's start: looks what there is, takes it over, and makes the files that brought nothing.
struct SaveWatchTask : FrameworkObject {
    static constexpr Address kTable = 0x802468F0;

    enum Step : u32 { kCheck, kReadData, kTakeData, kReadRecords, kTakeRecords, kWriteData, kWriteRecords, kEnd };

    be_u32 next_step;
    Ptr<void> buffer;
    Ptr<u8> can_save;
    Ptr<SaveCatalog> catalog;
    u8 data_missing, records_missing;

    void construct(SaveCatalog* catalog, u8* can_save);
    void* destroy(s32 flag);
    void step();

private:
    void check();
    void read(u32 file, u32 size);
    void take_data();
    void take_records();
    void note_damage(u32 file, const void* taken);
    void write(u32 file);
};
static_assert(sizeof(SaveWatchTask) == 132);
