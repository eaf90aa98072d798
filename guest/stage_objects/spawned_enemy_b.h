#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

struct PaletteCycle;

// What a SpawnerEnemyA sends out all at once: they spread over the field, each stops at a height of its own, and then
// they fly towards the player.
struct SpawnedEnemyB : StageObject {
    static constexpr Address kTable = 0x8023FAF0;

    enum Phase : s32 { kSpreading, kStopped, kAttacking };

    Member state_function;
    Ptr<ModelInstance> model;
    be_u32 index;
    be_f32 target_height, last_height;
    be_f32 speed;
    be_s32 wait_frames;
    FireTimer fire_timer;
    Ptr<PaletteCycle> palette;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& direction, u32 index, u32 count);

    void update();
    void init();
    void act();

private:
    void follow_course();
};
static_assert(sizeof(SpawnedEnemyB) == 240 && offsetof(SpawnedEnemyB, fire_timer) == 224);
