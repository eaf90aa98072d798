#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

// What a SpawnerEnemyA sends out one by one: it flies up or down to the player's height, then towards the player.
struct SpawnedEnemyA : StageObject {
    static constexpr Address kTable = 0x8023FB50;

    enum Phase : s32 { kFindingHeight, kAttacking };

    Member state_function;
    Ptr<ModelInstance> model;
    be_f32 direction;  // 0: up, else down
    be_f32 speed;
    be_s32 palette_step;
    be_s32 wait_frames;  // before it looks for the player
    be_s32 look;         // 0 or another
    FireTimer fire_timer;

    void construct(PlayStage* owner, const Vec2& position, s32 look, f32 direction);

    void update();
    void init();
    void act();

private:
    bool has_reached(f32 height);
};
static_assert(sizeof(SpawnedEnemyA) == 236 && offsetof(SpawnedEnemyA, fire_timer) == 224);
