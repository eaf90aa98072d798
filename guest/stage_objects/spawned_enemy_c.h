#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

// What a SpawnerEnemyB sends out: it shoots ahead for a moment, then weaves around by chance.
struct SpawnedEnemyC : StageObject {
    static constexpr Address kTable = 0x8023FA90;

    enum Phase : s32 { kShootingAhead, kWeaving };

    Member state_function;
    Ptr<ModelInstance> model;
    FireTimer fire_timer;
    be_s32 wait_frames;
    be_f32 heading, turn_rate;
    be_f32 speed;
    be_f32 heading_phase, heading_step;  // of the waves that bend its heading and change its speed, in degrees
    be_f32 speed_phase, speed_step;

    void construct(PlayStage* owner, const Vec2& position, f32 heading);

    void update();
    void init();
    void act();

private:
    void weave();
};
static_assert(sizeof(SpawnedEnemyC) == 248 && offsetof(SpawnedEnemyC, heading) == 220);
