/*
 * Builds a stage from lists and a map, without the real stage's construct, and runs it through a
 * table whose destroy and update entries lead to the functions here. Objects added to the lists
 * are run by update, between the scrolling and the collisions.
 */
#include "tests/support/simple_stage.h"

#include "guest/data/game_params.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_play/texture_request_queue.h"
#include "guest/stage_runtime/hit_list.h"

#include <cstring>

namespace {

LockedList* add_list(LockedList* owner) {
    auto* list = make_parallel_list(0);
    owner->append(list);
    return list;
}

}  // namespace

void SimpleStage::construct() {
    be_u32* table = at<be_u32>(kTable);
    std::memcpy(table, at(FrameworkObject::kTable), 6 * sizeof *table);
    table[vt::destroy::offset / sizeof *table] = 0xF0FF0010;
    table[vt::update::offset / sizeof *table] = 0xF0FF0014;

    FrameworkObject::construct();
    vtable = kTable;
    stage = 1;
    difficulty = kNormalGame;

    // The order of these appends is the order of the members in the list, so moving one changes
    // the play.
    members = add_list(&children);
    overlay = create<DrawObject>();
    members->append(overlay);
    early_objects = add_list(members);
    players = add_list(members);
    objects = add_list(members);
    effects = add_list(members);
    music_actions = create<LockedList>(u8(0));
    members->append(music_actions);
    texture_requests = create<TextureRequestQueue>();
    members->append(texture_requests);

    map = create<StageMap>(this);
    map->allocate_grid({40, 30});
    members->append(map);
    random = create<MtRandom>();
    random->seed(0);
    // The hit lists are global, so a stage takes over those that are there.
    if (!hit_list) hit_list = create<HitList>(HitList::kCapacity);
    if (!ground_list) ground_list = create<HitList24>(HitList24::kCapacity);
}

GUEST_FUNCTION(F0FF0010, SimpleStage::destroy)
void* SimpleStage::destroy(s32 flag) {
    children.clear();
    // The generator is in no list, so clearing the children doesn't reach it.
    random->destroy(1);
    registry.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(F0FF0014, SimpleStage::update)
void SimpleStage::update() {
    // Emptied first, so that collide sees just what this frame has entered.
    hit_list->clear();
    ground_list->clear();
    Vec2 before = map->scroll;
    map->update_positions(before + Vec2{map->speed, 0});
    // Set before run_frame, so that objects find this frame's step, rounded down to whole units.
    scroll_step = floored(map->scroll - before);
    run_frame();
    hit_list->collide();
}

void SimpleStage::add_player(PlayerObject* player) {
    current_player = player;
    players->append(player);
}
