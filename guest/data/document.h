#pragma once

#include "guest/data/tokeniser.h"
#include "guest/kernel/map.h"

// Comma-separated tables of texts.

using DocumentTable = GuestVector<StringVector>;
using TextMap = GuestMap<GameString, GameString>;

// Fields can stand in quotes. With fill, every row gets as many fields as the longest one.
DocumentTable document_parse(const GameString& text, u32 fill);
void table_to_map(TextMap* map, const DocumentTable& table, u32 column);  // by the first field of each row

enum FileStatus : u32 {
    kMissing = 0,
    kDamaged = 1,
    kSound = 2,
    kTakenInPart = 3,  // what it holds is damaged: before it is written, a copy is made
};

struct SaveFileRecord {
    GameString name;
    be_u32 size, rounded_size;
    be_u32 status;  // a FileStatus
    u8 permissions;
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

    void add_file(u32 size, u8 permissions);
    GameString text(std::string_view key);  // a stock text when there is none
};
static_assert(sizeof(SaveCatalog) == 61636 && offsetof(SaveCatalog, texts) == 61620);

// With the texts of the executable's document; text_column 0 is the one after the keys.
SaveCatalog* document_load(SaveCatalog* catalog, const void* banner, u32 text_column, u32 variant);
