#include "sample/stand_ins/play_stage.h"

#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/display/draw_actions.h"
#include "guest/kernel/mt_random.h"
#include "guest/platform/gx.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_runtime/hit_list.h"

#include <algorithm>
#include <cmath>

namespace {

LockedList* add_list(LockedList* owner) {
    auto* list = make_parallel_list(0);
    owner->append(list);
    return list;
}

// What the game's stage does for its objects.

void object_registry_add(PlayStage* stage, SimpleObject* object) { stage->registry.push_back(object); }

void object_registry_remove(PlayStage* stage, SimpleObject* object) {
    for (u32 i = 0; i < stage->registry.size(); ++i)
        if (stage->registry[i] == object) return stage->registry.erase(i);
}

EffectObject* spawn_effect(PlayStage* stage, u32 image_base, s32 animation, const Vec2& place) {
    auto* effect = create<EffectObject>(stage, image_base);
    effect->set_key(5);
    effect->set_scale(2);
    effect->play(animation, kFinishAtEnd, 0, 1);
    effect->set_position(place);
    stage->push_effect(effect);
    return effect;
}

void add_score(PlayStage* stage, s32, u32 points) { stage->score += points; }

s32 formation_size(PlayStage* stage) { return stage->loop + (stage->difficulty > 2 ? stage->difficulty - 2 : 0); }

s32 rank_level(PlayStage* stage) { return std::min(10 * formation_size(stage), 20) + stage->rank_points; }

u32 count_kill(PlayStage* stage, u32 kills) {
    u32 odd = 0;
    if (formation_size(stage) != 0)
        for (u32 i = 0; i < kills; ++i) odd += ++stage->kills % 2;
    return odd;
}

s32 next_drop_kind(PlayStage* stage) { return ++stage->drop_count % 4 == 0; }

bool plays_by_current_rules(PlayStage* stage) { return !stage->is_recording || stage->recording_version > 0x10000; }

Rgba overlay_colour(PlayStage* stage) { return stage->overlay->get_colour(); }

f32 bullet_speed(u32 rank_level) { return game_params->bullet_speed + f32(rank_level) / 16; }

f32 nearest_bullet_angle(f32 angle) {
    constexpr f32 kStep = 360 / 64.0f;
    return kStep * std::floor((angle + kStep / 2) / kStep);
}

void reset_restart_point(PlayStage*) {}

void update_positions(StageMap* map, const Vec2* scroll) {
    map->scroll = *scroll;
    for (TileLayer* layer : map->layers) layer->scroll = *scroll;
}

bool is_inside(StageMap* map, Vec2i cell) {
    return cell.x >= 0 && cell.x < map->width && cell.y >= 0 && cell.y < map->height;
}

u32 place_point(StageMap* map, const Vec2* point) {
    Vec2i place = floored(*point + Vec2{map->scroll.x, 0});
    OnGuestStack<Vec2i> cell(Vec2i{place.x / StageMap::kCellSize, place.y / StageMap::kCellSize});
    return map->cell_object && is_inside(map, cell) ? map->cell_object->call<CellObject::vt::hit_cell>(cell) : 0;
}

void set_speed(StageMap* map, u32, f32 speed) { map->speed = speed; }

void fade_map_layer(PlayStage* stage, u32 layer, u32 alpha, s32 frames) {
    if (layer >= stage->map->layers.size()) return;
    TileLayer* target = stage->map->layers[layer];
    stage->members->append(make_colour_tween(target, target->get_colour(), {255, 255, 255, u8(alpha)}, frames, 1));
}

void request_texture(TextureRequestQueue*, u32 slot, const char* path) {
    video_system->load_texture_file(slot, path, kGXTlutRGB5A3);
}

u32 hit_test(StageMap* map, const Vec2i& point, s32 with_objects) {
    Vec2i cell = {(point.x + s32(map->scroll.x)) / StageMap::kCellSize, point.y / StageMap::kCellSize};
    if (is_inside(map, cell) && map->cells[cell.y * map->width + cell.x] != 0) return 1;
    return with_objects ? ground_list->query(point, nullptr) : 0;
}

}  // namespace

GUEST_FUNCTION(800750E0, object_registry_add)
GUEST_FUNCTION(800753C0, object_registry_remove)
GUEST_FUNCTION(8007A0B0, spawn_effect)
GUEST_FUNCTION(8007A190, add_score)
GUEST_FUNCTION(80077610, formation_size)
GUEST_FUNCTION(8007A380, rank_level)
GUEST_FUNCTION(8007A320, count_kill)
GUEST_FUNCTION(8007B000, next_drop_kind)
GUEST_FUNCTION(800744B0, plays_by_current_rules)
GUEST_FUNCTION(800765C0, overlay_colour)
GUEST_FUNCTION(80073AA0, bullet_speed)
GUEST_FUNCTION(80073A60, nearest_bullet_angle)
GUEST_FUNCTION(8007AE10, reset_restart_point)
GUEST_FUNCTION(8007F8B0, update_positions)
GUEST_FUNCTION(8007FEB0, set_speed)
GUEST_FUNCTION(8007AB60, fade_map_layer)
GUEST_FUNCTION(80073AE0, request_texture)
GUEST_FUNCTION(8007F960, hit_test)
GUEST_FUNCTION(8007FB60, place_point)

void SampleStage::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    stage = 1;
    difficulty = 2;

    members = add_list(&children);
    overlay = create<DrawObject>();
    members->append(overlay);
    early_objects = add_list(members);
    players = add_list(members);
    objects = add_list(members);
    effects = add_list(members);

    map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    map->owner = this;
    map->width = 40, map->height = 30;
    map->cells = static_cast<be_u16*>(game_new(map->cell_count() * sizeof(be_u16)));
    random = create<MtRandom>();
    random->seed(0);
    if (!hit_list) hit_list = create<HitList>(HitList::kCapacity);
    if (!ground_list) ground_list = create<HitList24>(HitList24::kCapacity);
}

GUEST_FUNCTION(F0FF0010, SampleStage::destroy)
void* SampleStage::destroy(s32 flag) {
    children.clear();
    random->destroy(1);
    game_delete(map->cells);
    game_delete(map);
    registry.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(F0FF0014, SampleStage::update)
void SampleStage::update() {
    hit_list->clear();
    ground_list->clear();
    Vec2 before = map->scroll;
    map->update_positions(before + Vec2{map->speed, 0});
    scroll_step = floored(map->scroll - before);
    run_frame();
    hit_list->collide();
}

void SampleStage::add_player(PlayerObject* player) {
    current_player = player;
    players->append(player);
}

void SamplePlayer::construct(PlayStage* owner, const Vec2& position) {
    SimpleObject::construct(owner, position, {0, 1});
    vtable = kTable;
    ship = create<ModelInstanceB>(ImageRect{0, 0, 0, 24, 24, 12, 12, 0});
    ship->set_scale(2);
    children.append(ship);
}

GUEST_FUNCTION(F0FF0018, SamplePlayer::update)
void SamplePlayer::update() {
    if (position.y < 120) velocity.y = 1;
    if (position.y > 360) velocity.y = -1;
    position += velocity;
    ship->set_position(position);
}
