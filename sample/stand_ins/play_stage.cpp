/*
 * Runs a small stage and supplies the map functions it needs. construct() builds nested lists
 * below the stage's children, a blank map and the shared hit lists. Each update() empties the hit
 * lists, scrolls the map, lets the children run and enter their records, and only then collides
 * them, so an object sees its hits in its next update. SamplePlayer is a simple ship that drifts
 * up and down.
 */
#include "sample/stand_ins/play_stage.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/texture_request_queue.h"
#include "guest/stage_runtime/hit_list.h"


namespace {

LockedList* add_list(LockedList* owner) {
    auto* list = make_parallel_list(0);
    owner->append(list);
    return list;
}

// What the game's map does for its stage.

void update_positions(StageMap* map, const Vec2* scroll) {
    map->scroll = *scroll;
    // The layers keep a scroll of their own, which has to follow the map's.
    for (TileLayer* layer : map->layers) layer->scroll = *scroll;
}

bool is_inside(StageMap* map, Vec2i cell) {
    return cell.x >= 0 && cell.x < map->width && cell.y >= 0 && cell.y < map->height;
}

u32 place_point(StageMap* map, const Vec2* point) {
    // Only the horizontal scroll is added; y counts from the top of the map. Without a
    // cell_object, or outside the grid, the result is 0.
    Vec2i place = floored(*point + Vec2{map->scroll.x, 0});
    OnGuestStack<Vec2i> cell(Vec2i{place.x / StageMap::kCellSize, place.y / StageMap::kCellSize});
    return map->cell_object && is_inside(map, cell) ? map->cell_object->call<CellObject::vt::hit_cell>(cell) : 0;
}

void set_speed(StageMap* map, u32, f32 speed) { map->speed = speed; }

u32 hit_test(StageMap* map, const Vec2i& point, s32 with_objects) {
    Vec2i cell = {(point.x + s32(map->scroll.x)) / StageMap::kCellSize, point.y / StageMap::kCellSize};
    // Ground wins over objects and gives 1. A point outside the grid skips the cell lookup but can
    // still meet an object in ground_list.
    if (is_inside(map, cell) && map->cells[cell.y * map->width + cell.x] != 0) return 1;
    return with_objects ? ground_list->query(point, nullptr) : 0;
}

}  // namespace

GUEST_FUNCTION(8007F8B0, update_positions)
GUEST_FUNCTION(8007FEB0, set_speed)
GUEST_FUNCTION(8007F960, hit_test)
GUEST_FUNCTION(8007FB60, place_point)

void SampleStage::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    stage = 1;
    difficulty = 2;

    // The order of the appends below is the order of the members: overlay, early objects, players,
    // objects, effects, texture requests.
    members = add_list(&children);
    overlay = create<DrawObject>();
    members->append(overlay);
    early_objects = add_list(members);
    players = add_list(members);
    objects = add_list(members);
    effects = add_list(members);
    texture_requests = create<TextureRequestQueue>();
    members->append(texture_requests);

    map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    map->owner = this;
    // The size must be set before cell_count() is asked for the 40 * 30 cells to allocate.
    map->width = 40, map->height = 30;
    map->cells = static_cast<be_u16*>(game_new(map->cell_count() * sizeof(be_u16)));
    random = create<MtRandom>();
    random->seed(0);
    // These two lists are global. The first stage makes them, later ones use them again, and
    // destroy() leaves them alone.
    if (!hit_list) hit_list = create<HitList>(HitList::kCapacity);
    if (!ground_list) ground_list = create<HitList24>(HitList24::kCapacity);
}

GUEST_FUNCTION(F0FF0010, SampleStage::destroy)
void* SampleStage::destroy(s32 flag) {
    // The children go first, while the map and the random numbers they may use still exist. The
    // cells go before the map that holds their pointer.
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
    // Taken from the scroll the map really has now, so a speed of 1 gives a step of {1, 0}.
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
    shot_list = create<ShotList>();
    missile_list = create<MissileList>();
    children.append(shot_list);
    children.append(missile_list);
}

GUEST_FUNCTION(F0FF0018, SamplePlayer::update)
void SamplePlayer::update() {
    // The turn comes one step past the limit: at 360 the ship still moves to 361, and the next
    // update sends it back.
    if (position.y < 120) velocity.y = 1;
    if (position.y > 360) velocity.y = -1;
    position += velocity;
    ship->set_position(position);
}
