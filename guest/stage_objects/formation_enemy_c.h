#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/stage_objects/formation_member.h"

// One of a chain that comes from behind, turns around in front and crosses the field twice more.
struct FormationEnemyC : FormationMember {
    static constexpr Address kTable = 0x8023F840;

    enum Phase : s32 { kComing, kGoingBack, kGoingLeft, kGoingRight, kLeaving };

    be_f32 heading;
    be_f32 side;         // 1 or -1, by the half of the field that it comes in
    be_s32 wait_frames;  // until the next turn; always 0 in the game
    FireTimer fire_timer;

    void construct(PlayStage* owner, FormationGroup* group, const Vec2& position, s32 index);

    void setup();
    void act();

private:
    void steer();
};
static_assert(sizeof(FormationEnemyC) == 244 && offsetof(FormationEnemyC, speed) == 216);
