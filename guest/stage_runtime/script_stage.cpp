#include "guest/app/video_system.h"
#include "guest/data/text_table.h"
#include "guest/kernel/mt_random.h"
#include "guest/kernel/runtime_library.h"
#include "guest/platform/gx.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_objects/render_pass_object.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/script_nodes.h"

#include <algorithm>

constexpr Constant<f32> kPercent{0x8039CAC8};

constexpr Table<be_u32> kListedSounds{0x80230C60};
constexpr u32 kListedSoundCount = 10;

// The first vent that is lost changes the scenery; the script does it when all of them were spared.
constexpr Text kSceneryTextures[] = {{0x80241FFC}, {0x80242010}, {0x80242024}};
constexpr u32 kFirstSceneryTexture = 12;
constexpr u32 kSceneryOfLayers[] = {12, 12, 12, 13, 13, 14};
constexpr s32 kSceneryFade = 60, kSceneryDelay = 30;

constexpr u32 kSheetColumns = 64;
constexpr s32 kFirstStageMusic = 0, kOtherShipsMusic = 17;

StageMap* StageScript::stage_map() { return owner ? owner->stage_map() : nullptr; }

TileLayer* StageScript::map_layer(u32 layer) {
    StageMap* map = stage_map();
    return map && layer < map->layers.size() ? static_cast<TileLayer*>(map->layers[layer]) : nullptr;
}

StageScript::Flow StageScript::cmd_set_scroll_speed(s32 percent, s32 frames) {
    if (StageMap* map = stage_map()) map->set_speed(frames, f32(percent) / kPercent);
    return kNext;
}

StageScript::Flow StageScript::cmd_seek_stage(const Vec2i& scroll) {
    if (!owner) return kNext;
    stage_map()->update_positions(Vec2(scroll));
    owner->enemy_spawner->seek(scroll);
    return kNext;
}

StageScript::Flow StageScript::cmd_seed_random(u32 seed) {
    if (owner) owner->random->seed(seed);
    return kNext;
}

StageScript::Flow StageScript::cmd_clear_event_word() {
    if (owner) owner->event_word = 0;
    return kNext;
}

StageScript::Flow StageScript::cmd_create_fixed(const StageRecord& record) {
    if (!owner) return kNext;
    current = current + 1;
    create_fixed_object(this, &record);
    return kJumped;
}

StageScript::Flow StageScript::cmd_spawn_render_pass_object(const Vec2i& position, s32 length, s32 record) {
    if (!owner) return kNext;
    const StageRecord* first = record_at(record);
    if (!first) return fail("names no record");
    owner->add_object(create<RenderPassObject>(owner, Vec2(position), length, first), PlayStage::kEarly);
    return kNext;
}

StageScript::Flow StageScript::cmd_fade_map_layer(u32 layer, u32 alpha, s32 frames) {
    if (owner) owner->fade_map_layer(layer, alpha, frames);
    return kNext;
}

StageScript::Flow StageScript::cmd_change_map_layer(u32 number, u32 texture, u32 frames, s32 delay) {
    if (TileLayer* layer = map_layer(number)) layer->set_texture(texture, frames, delay);
    return kNext;
}

StageScript::Flow StageScript::cmd_change_scenery() {
    if (!owner || owner->event_word & (PlayStage::kRedVentLost | PlayStage::kGreyVentLost)) return kNext;
    u32 texture = kFirstSceneryTexture;
    for (const char* path : kSceneryTextures) owner->request_texture(texture++, path);
    for (u32 i = 0; i < std::size(kSceneryOfLayers); ++i)
        cmd_change_map_layer(i, kSceneryOfLayers[i], kSceneryFade, kSceneryDelay * s32(i + 1));
    return kNext;
}

StageScript::Flow StageScript::cmd_set_tile_source(const Rect& tiles) {
    tile_source = tiles;
    return kNext;
}

StageScript::Flow StageScript::cmd_set_tile_dest(const Vec2i& cell) {
    tile_dest = cell;
    return kNext;
}

// Visits the cells of a rectangle that a grid of this size has.
template<class F> static void each_cell(s64 left, s64 top, s64 right, s64 bottom, const Vec2i& size, F visit) {
    for (s64 y = std::max<s64>(top, 0); y < std::min<s64>(bottom, size.y); ++y) {
        for (s64 x = std::max<s64>(left, 0); x < std::min<s64>(right, size.x); ++x) visit(u32(x), u32(y));
        irq_check();
    }
}

// A tile's number is its place in the sheet.
StageScript::Flow StageScript::cmd_paste_tiles(u32 number) {
    TileLayer* layer = map_layer(number);
    if (!layer) return kNext;
    const Rect& from = tile_source;
    s64 left = tile_dest.x, top = tile_dest.y;
    each_cell(left, top, left + from.right - from.left, top + from.bottom - from.top, {layer->width, layer->height},
              [&](u32 x, u32 y) {
                  u32 row = from.top + (y - tile_dest.y), column = from.left + (x - tile_dest.x);
                  layer->tiles()[y * layer->width + x] = u16(row * kSheetColumns + column);
              });
    return kNext;
}

StageScript::Flow StageScript::cmd_clear_cells(const Rect& cells) {
    if (StageMap* map = stage_map())
        each_cell(cells.left, cells.top, cells.right, cells.bottom, {map->width, map->height},
                  [&](u32 x, u32 y) { map->cells[y * map->width + x] = 0; });
    return kNext;
}

StageScript::Flow StageScript::cmd_load_texture(u32 texture, u32 name) {
    if (const GameString* path = name_at(name)) video_system->load_opaque_texture_file(texture, path->c_str());
    return kNext;
}

// Behind the name for all languages stands one for each; it may be missing.
StageScript::Flow StageScript::cmd_load_localised_texture(const StageRecord& r) {
    const s32 own_names[] = {r.param2, r.param3, r.param4, r.param5, r.param6};
    const GameString* path = name_at(r.param2);
    u32 language = get_text_language();
    s32 own_name = language < std::size(own_names) ? own_names[language] : 0;
    if (const GameString* own_path = name_at(own_name); own_name != 0 && own_path && !own_path->empty())
        path = own_path;
    if (path) video_system->load_texture_file(r.param1, path->c_str(), kGXTlutRGB5A3);
    return kNext;
}

// Two of the ships have music of their own in the first stage.
StageScript::Flow StageScript::cmd_play_music(s32 track) {
    music_track = track;
    auto* player = owner ? cast<PlayerObject>(owner->player()) : nullptr;
    if (track == kFirstStageMusic && player && (player->ship_kind == 3 || player->ship_kind == 4))
        music_track = kOtherShipsMusic;
    sound_interface->play_music(music_track);
    return kNext;
}

StageScript::Flow StageScript::cmd_fade_music(s32 frames) {
    music_track = kNoMusic;
    sound_interface->fade_music(frames);
    return kNext;
}

StageScript::Flow StageScript::cmd_play_listed_sound(u32 index) {
    if (index < kListedSoundCount) sound_interface->play_sound(kListedSounds[index]);
    return kNext;
}

StageScript::Flow StageScript::cmd_stop_sound(u32 sound) {
    sound_interface->stop_sound(sound);
    return kNext;
}

StageScript::Flow StageScript::cmd_scroll_sound(s32 from_x, s32 period) {
    release_pending_node();
    if (from_x == 0 || !owner) return kNext;
    pending_node = create<ScrollSoundNode>(owner, period, from_x);
    children.append(pending_node);
    return kNext;
}
