#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/stage_objects/formation_member.h"

// One of a row that flies straight to the left, as fast as the ground and a little faster.
struct FormationEnemyD : FormationMember {
    static constexpr Address kTable = 0x8023F8B0;

    be_u32 unused_220;
    FireTimer fire_timer;

    void construct(PlayStage* owner, FormationGroup* group, const Vec2& position);

    void update();
    void setup();
    void act();
};
static_assert(sizeof(FormationEnemyD) == 236 && offsetof(FormationEnemyD, fire_timer) == 224);
