#pragma once

#include "guest/data/document.h"

enum FileStatus : u32 {
    kMissing = 0,
    kDamaged = 1,
    kWhole = 2,
    kTakenInPart = 3,  // the game hasn't taken over all that it holds: before it is written, a copy is made
};

struct SaveFileRecord {
    GameString name;
    be_u32 size, rounded_size;
    be_u32 status;  // a FileStatus
    u8 permissions;
    u8 unsaved;  // what was to be written isn't yet: the next save of any file tries again
};
static_assert(sizeof(SaveFileRecord) == 28);

// What the save jobs work with.
struct SaveCatalog {
    static constexpr u32 kBannerSize = 61600;

    be_s32 result;  // of the last flash-memory operation
    be_u32 unused;
    GuestVector<SaveFileRecord> files;
    u8 banner[kBannerSize];
    TextMap texts;  // the messages about saving, by their keys

    // With the texts of the executable's document; text_column 0 is the one after the keys.
    void construct(const void* banner, u32 text_column, u32 variant);

    void add_file(u32 size, u8 permissions);
    GameString text(std::string_view key);  // a stock text when there is none
};
static_assert(sizeof(SaveCatalog) == 61636 && offsetof(SaveCatalog, texts) == 61620);
