#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

struct FormationGroup;
struct PaletteCycle;

// One of a row that flies straight to the left, as fast as the ground and a little faster.
struct FormationEnemyD : StageObject {
    static constexpr Address kTable = 0x8023F8B0;

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    Ptr<FormationGroup> group;
    be_u32 unused_212;
    be_f32 speed;
    be_u32 unused_220;
    FireTimer fire_timer;

    void construct(PlayStage* owner, FormationGroup* group, const Vec2& position);

    void update();
    void setup();
    void act();
};
static_assert(sizeof(FormationEnemyD) == 236 && offsetof(FormationEnemyD, fire_timer) == 224);
