/*
 * Builds a stage map out of its file. resource_load_binary drops the old layers and objects,
 * checks the file, sets size and stage number, copies the ground, makes the layers and loads the
 * texture sheets. prepare_stage comes last, since what it adds for particular stages builds on
 * finished layers and ground. The placement records go back to the caller. reload repeats this
 * without the textures, then restores the layers' keys and offscreen settings.
 */
#include "guest/app/video_system.h"
#include "guest/data/loaded_file.h"
#include "guest/stage_maps/breakable_tile_handler.h"
#include "guest/stage_maps/growing_tile_field.h"
#include "guest/stage_maps/layer_texture_schedule.h"
#include "guest/stage_maps/model_tile_map.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cstring>

constexpr Constant<f32> kStill{0x8039CBE8}, kPaletteSpeed{0x8039CBFC}, kWholeParallax{0x8039CBF8};
constexpr Table<be_u32> kLayerFlags{0x80230D70};
constexpr Text kUnreadable{0x802435D8};
constexpr u32 kFirstSheetSlot = 7, kTlutFormat = 2;
constexpr s32 kLayerKey = 11;
constexpr u16 kNoTile = 0x20;             // tiles with this bit aren't shown
constexpr s32 kGlow = 328, kGlowB = 360;  // the first of 32 palettes

namespace {

// What is special about some stages.
enum StageNumber : s32 {
    kGrowingStage = 1,
    kFarStage = 2,  // what is furthest away doesn't move up and down
    kGlowingStage = 3,
    kGlowingStageB = 4,
    kBreakableStage = 5,
    kBreakableStageB = 6,
};

struct TileSheet {
    s32 stage;
    u32 slot;
    Text path;
};
constexpr TileSheet kTileSheets[] = {
    {0, 7, {0x8024341C}},  {0, 8, {0x80243430}}, {0, 9, {0x80243444}},  {0, 10, {0x80243458}}, {0, 11, {0x8024346C}},
    {1, 7, {0x80243480}},  {1, 8, {0x80243494}}, {1, 9, {0x802434A8}},  {1, 10, {0x802434BC}}, {1, 11, {0x802434D0}},
    {1, 12, {0x802434E4}}, {2, 7, {0x802434F8}}, {2, 8, {0x8024350C}},  {3, 7, {0x80243520}},  {3, 8, {0x80243534}},
    {3, 9, {0x80243548}},  {4, 7, {0x8024355C}}, {4, 11, {0x80243570}}, {4, 12, {0x80243584}}, {4, 8, {0x80243598}},
    {5, 7, {0x802435B0}},  {5, 8, {0x802435B0}}, {5, 9, {0x802434E4}},  {6, 7, {0x802435C4}},  {6, 8, {0x802435C4}},
    {6, 9, {0x80243548}},
};

// The stages' own objects count on these layers.
u32 layers_needed(s32 stage) {
    // prepare_stage relies on layer 0, or on layers 0 and 1, in these stages, and
    // resource_load_binary refuses a file with fewer. Stage 4 goes through whatever layers there
    // are, so it needs none.
    switch (stage) {
    case kGrowingStage:
    case kBreakableStage:
    case kBreakableStageB: return 1;
    case kGlowingStage: return 2;
    default: return 0;
    }
}

TileLayer* make_layer(StageMap* map, const ResourceLayerEntry& entry, u32 number) {
    f32 rate = f32(entry.parallax) / kWholeParallax;
    Vec2 parallax{rate, rate};
    u32 sheet = entry.sheet;
    // Sheets 1, 2 and 3 of the file become slots 10, 11 and 12, so no layer of this stage starts
    // with slot 8 or 9.
    if (map->stage == kGrowingStage && sheet != 0) sheet += 2;
    if (map->stage == kFarStage && number >= 3) parallax.y = kStill;
    u32 flags = kLayerFlags[entry.flags & 3];
    // From percent to a byte: 100 gives 255, 50 gives 127.
    u8 opacity = u8(entry.opacity * 255 / 100);
    // add_growing_field casts layer 0 of this stage to ModelTileMap, so the type made here must
    // match.
    if (map->stage == kGrowingStage && number == 0) {
        return create<ModelTileMap>(map, kFirstSheetSlot + sheet, flags, opacity, parallax);
    }
    return create<TileLayer>(map, kFirstSheetSlot + sheet, flags, opacity, parallax, 0);
}

void load_layer(StageMap* map, ResourceHeader* file, u32 number) {
    TileLayer* layer = make_layer(map, file->layers()[number], number);
    layer->set_key(kLayerKey);
    layer->width = map->width;
    layer->height = map->height;
    u32 count = file->cell_count();
    layer->cells = static_cast<be_u16*>(game_new_array(count * sizeof(be_u16)));
    const be_u16* tiles = file->tiles(number);
    // 0x25 has the bit and becomes 0, an empty cell. The marks 128 and 320 that GrowingTileField
    // looks for don't have it and come through.
    for (u32 i : times(count)) layer->cells[i] = tiles[i] & kNoTile ? u16(0) : u16(tiles[i]);
    map->objects->append(layer);
    map->layers.push_back(layer);
}

void start_palette_cycle(TileLayer* layer, s32 first) {
    layer->palette_base = first;
    layer->palette = 0;
    layer->palette_phase = kStill;
    layer->palette_speed = kPaletteSpeed;
}

void add_growing_field(StageMap* map) {
    auto* ground = static_cast<ModelTileMap*>(static_cast<TileLayer*>(map->layers[0]));
    auto* field = create<GrowingTileField>(map, map->owner, ground, Vec2i{map->width, map->height});
    map->cell_object = field;
    map->objects->append(field);
    map->objects->append(create<LayerTextureSchedule>(map));
}

void add_breakable_tiles(StageMap* map) {
    const be_u16* tiles = map->layers[0]->cells;
    for (u32 i : times(map->width * map->height)) {
        // Adds to the ground from the file, which must have been copied into the map by now.
        if (tiles[i] == BreakableTileHandler::kBreakableTile) map->cells[i] = 1;
    }
    map->cell_object = create<BreakableTileHandler>(map);
    map->objects->append(map->cell_object);
}

void prepare_stage(StageMap* map) {
    switch (map->stage) {
    case kGrowingStage: return add_growing_field(map);
    case kGlowingStage:
        for (u32 i : times(2)) start_palette_cycle(map->layers[i], kGlow);
        return;
    case kGlowingStageB:
        for (TileLayer* layer : map->layers) start_palette_cycle(layer, kGlowB);
        return;
    case kBreakableStage:
    case kBreakableStageB: return add_breakable_tiles(map);
    }
}

}  // namespace

// Whoever still holds a layer of the map that was there before must have let go of it. Without its map, a stage ends.
GUEST_FUNCTION(8007E540, StageMap::resource_load_binary)
GuestVector<PlacementRecord> StageMap::resource_load_binary(const char* path, u32 keep_textures) {
    GuestVector<PlacementRecord> placed;
    LoadedFile loaded(path);
    // Comes before the layers are cleared, because the fades still refer to them.
    if (owner) owner->drop_layer_fades(this);
    // The object is also one of those in the list that is cleared next.
    cell_object = nullptr;
    objects->clear();
    layers.clear();
    auto* file = reinterpret_cast<ResourceHeader*>(loaded.data());
    // The order counts: layer_count and stage can be read only after the swap. A refused file
    // leaves the map without layers, and the owner, if there is one, is told to give up.
    if (!file || !resource_swap_records(file, loaded.size()) || file->layer_count < layers_needed(s32(file->stage))) {
        OSReport(kUnreadable, path);
        if (owner) owner->give_up();
        return placed;
    }
    width = s32(file->width);
    height = s32(file->height);
    file_layers = file->layer_count;
    stage = s32(file->stage);
    for (PlacementRecord record : each(file->records(), file->record_count())) {
        // The file holds half the pixels, so 100 becomes 200; unlike in resource_load_records,
        // nothing is moved to the left.
        record.x = s32(2 * u32(record.x));
        record.y = s32(2 * u32(record.y));
        placed.push_back(record);
    }
    u32 ground_size = file->cell_count() * sizeof(be_u16);
    game_delete_array(cells);
    cells = static_cast<be_u16*>(game_new_array(ground_size));
    std::memcpy(cells, file->ground(), ground_size);
    // Needs width, height and stage, which load_layer and make_layer read from the map.
    for (u32 i : times(file->layer_count)) load_layer(this, file, i);
    if (!keep_textures) {
        for (const TileSheet& sheet : kTileSheets) {
            if (sheet.stage == stage) video_system->load_texture_file(sheet.slot, sheet.path, kTlutFormat);
        }
    }
    prepare_stage(this);
    return placed;
}

// The map's file may have changed: takes its layers anew, and gives them what the definition had set.
GUEST_FUNCTION(8007D910, StageMap::reload)
void StageMap::reload() {
    struct Setting {
        be_s32 key;
        u8 offscreen;
    };
    GuestVector<Setting> settings;
    for (TileLayer* layer : layers) settings.push_back({layer->get_key(), layer->offscreen});
    // Clears the layers, which is why their settings were saved first. The records it returns are
    // dropped, so nothing is placed a second time; the 1 keeps the textures.
    resource_load_binary(resource.c_str(), 1);
    // The new file may have more layers or fewer. Additional ones keep the key from load_layer,
    // and after a failed load there are none to set.
    for (u32 i : times(std::min(layers.size(), settings.size()))) {
        layers[i]->set_key(settings[i].key);
        layers[i]->set_offscreen(settings[i].offscreen);
    }
}
