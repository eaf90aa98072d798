#pragma once

#include "runtime/core/call.h"

// One colour of the colour table file.
struct SourceColour {
    u8 blue, green, red, unused;
};

// An opaque colour of a 16-bit palette; entry 0 of every palette is 0, transparent.
constexpr u16 palette_colour(SourceColour colour) {
    return u16(0x8000 | colour.red >> 3 << 10 | colour.green >> 3 << 5 | colour.blue >> 3);
}

// The game's colour tables: 256 colours each, which game code may edit in place, and the palettes made from them.
struct PaletteManager : Object {
    static constexpr Address kTable = 0x80246830;

    Ptr<SourceColour> source_tables;
    u8 disabled;
    be_u16 table_count;  // the game leaves this room unused
    Ptr<be_u16> converted_palettes;

    void construct(u8 disabled);
    void* destroy(s32 flag);

    void load(const char* path);  // once

    // Null when there is no such table.
    SourceColour* source_table(u32 table);
    be_u16* convert(u32 table);  // rewrites the table's palette in place: whoever holds it sees the new colours
};
static_assert(sizeof(PaletteManager) == 16 && offsetof(PaletteManager, converted_palettes) == 12);

constexpr Global<Ptr<PaletteManager>> palette_manager{0x8039A5D8};
