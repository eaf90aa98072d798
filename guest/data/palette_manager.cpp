#include "guest/data/palette_manager.h"

#include "guest/data/loaded_file.h"
#include "guest/kernel/heap.h"
#include "guest/platform/os.h"

#include <cstring>

constexpr u32 kColours = 256, kTables = 457;  // as many as the game uses

GUEST_FUNCTION(800AE4D0, PaletteManager::construct)
void PaletteManager::construct(u8 disabled_) {
    vtable = kTable;
    source_tables = nullptr;
    disabled = disabled_;
    table_count = 0;
    converted_palettes = nullptr;
}

GUEST_FUNCTION(800AE4F0, PaletteManager::destroy)
void* PaletteManager::destroy(s32 flag) {
    game_delete(source_tables);
    game_delete(converted_palettes);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800AE560, PaletteManager::load)
void PaletteManager::load(const char* path) {
    LoadedFile file(path);
    u32 tables = std::min(file.size() / u32(kColours * sizeof(SourceColour)), 0xFFFFu);
    if (file.data() && tables < kTables) OSReport("%s is damaged: it ends after %u colour tables", path, tables);
    if (tables == 0) return;
    u32 size = tables * kColours * sizeof(SourceColour);
    source_tables = static_cast<SourceColour*>(game_new_array(size));
    std::memcpy(source_tables, file.data(), size);
    converted_palettes = static_cast<be_u16*>(game_new_array(size / 2));
    table_count = u16(tables);
}

GUEST_FUNCTION(800AE5F0, PaletteManager::source_table)
SourceColour* PaletteManager::source_table(u32 table) {
    return disabled || table >= table_count ? nullptr : source_tables + table * kColours;
}

GUEST_FUNCTION(800AE620, PaletteManager::convert)
be_u16* PaletteManager::convert(u32 table) {
    const SourceColour* colours = source_table(table);
    if (!colours) return nullptr;
    be_u16* palette = converted_palettes + table * kColours;
    palette[0] = 0;
    for (u32 i = 1; i < kColours; ++i) palette[i] = palette_colour(colours[i]);
    return palette;
}

// The executable's initialiser table names it. What it sets nobody reads.
static void palette_manager_static_init() {}
GUEST_FUNCTION(800AE890, palette_manager_static_init)
