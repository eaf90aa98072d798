/*
 * Checks a stage file and turns its byte order, and reads the placement records of an approach
 * from it. The parts follow one another: header, layer entries, tiles, record count, records,
 * ground. Where a part starts depends on the counts before it, so resource_swap_records turns a
 * count and checks how far it reaches before going on to what lies behind.
 */
#include "guest/stage_maps/resource_file.h"

#include "guest/data/loaded_file.h"
#include "guest/stage_maps/stage_map.h"

constexpr Text kPathPrefix{0x80398C2C};
constexpr Text kUnreadable{0x80243408};
constexpr u32 kMostLayers = 64, kLongestSide = 0xFFFF;

// The file is turned in place, once. False when it is damaged: what it says to hold doesn't fit into it.
GUEST_FUNCTION(8007E140, StageMap::resource_swap_records)
bool StageMap::resource_swap_records(ResourceHeader* file, u32 size) {
    if (size < sizeof(ResourceHeader)) return false;
    swap_bytes(file->layer_count, file->width, file->height, file->unused_12, file->stage, file->body);
    // These limits keep width * height within 32 bits, and the sums below within 64.
    if (file->width > kLongestSide || file->height > kLongestSide || file->layer_count > kMostLayers) return false;
    if (file->body < sizeof(ResourceHeader)) return false;
    u64 plane = sizeof(be_u16) * u64(file->cell_count());
    // Up to and including the record count: body 32 and two layers of 100 by 10 cells give 32 + 2
    // * (16 + 2000) + 4 = 4068.
    u64 end = file->body + file->layer_count * (sizeof(ResourceLayerEntry) + plane) + sizeof(be_u32);
    if (end > size) return false;
    for (be_u16& tile : each(file->tiles(0), file->layer_count * file->cell_count())) swap_bytes(tile);
    swap_bytes(file->record_count());
    if (end + file->record_count() * u64(sizeof(PlacementRecord)) + plane > size) return false;
    for (PlacementRecord& record : each(file->records(), file->record_count())) {
        swap_bytes(record.type, record.x, record.y);
        swap_bytes(record.flags, record.param_a, record.param_b, record.param_c, record.param_d, record.param_e,
                   record.param_f, record.min_level);
    }
    for (be_u16& cell : each(file->ground(), file->cell_count())) swap_bytes(cell);
    return true;
}

GUEST_FUNCTION(8007F360, StageMap::make_resource_path)
GameString StageMap::make_resource_path(const char* name) { return GameString(kPathPrefix) + name; }

// Only what is placed, all of it moved to the left of the map: a stage's approach.
GUEST_FUNCTION(8007DCF0, StageMap::resource_load_records)
GuestVector<PlacementRecord> StageMap::resource_load_records(const char* path, Vec2i* size) {
    GuestVector<PlacementRecord> records;
    LoadedFile loaded(path);
    auto* file = reinterpret_cast<ResourceHeader*>(loaded.data());
    // On failure the list is returned empty and size isn't written.
    if (!file || !resource_swap_records(file, loaded.size())) {
        OSReport(kUnreadable, path);
        return records;
    }
    u32 width = file->width * kCellSize;
    for (PlacementRecord record : each(file->records(), file->record_count())) {
        // The file holds half the pixels: 100 on a map 640 pixels wide becomes 200 - 640 = -440,
        // by way of unsigned numbers that wrap.
        record.x = s32(2 * u32(record.x) - width);
        record.y = s32(2 * u32(record.y));
        records.push_back(record);
    }
    *size = {s32(file->width), s32(file->height)};
    return records;
}
