/*
 * Builds a light player from SimpleObject's construct and a table of its own, so none of
 * PlayerObject's own set-up runs and only its two shot lists are made.
 */
#include "tests/support/simple_player.h"

#include "guest/stage_play/play_stage.h"

#include <cstring>

void SimplePlayer::construct(PlayStage* owner, const Vec2& position) {
    be_u32* table = at<be_u32>(kTable);
    std::memcpy(table, at(SimpleObject::kTable), 10 * sizeof *table);
    table[0] = kType;
    table[vt::step::offset / sizeof *table] = 0xF0FF0018;

    SimpleObject::construct(owner, position, {0, 0});
    // Set after the base's construct, so that this table is the one that stays.
    vtable = kTable;
    shot_list = create<ShotList>();
    missile_list = create<MissileList>();
    children.append(shot_list);
    children.append(missile_list);
}

GUEST_FUNCTION(F0FF0018, SimplePlayer::update)
void SimplePlayer::update() {
    if (velocity.y == 0) return;
    // Between the bounds the direction is kept: from 360 it goes to 361, then turns and comes back
    // to 360.
    if (position.y < 120) velocity.y = 1;
    if (position.y > 360) velocity.y = -1;
    position += velocity;
}
