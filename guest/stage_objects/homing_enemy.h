#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// It appears out of nowhere when the player comes near, aims once, and flies straight on. It never fires.
struct HomingEnemy : StageObject {
    static constexpr Address kTable = 0x8023EEE0;

    enum Phase : s32 { kAppearing, kFlying };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    be_u32 variant;  // 0 in the second stage, 1 in all others
    be_s32 delay;    // from when the player is near until it appears
    be_f32 trigger_distance;
    u8 triggered;
    u8 carries_item;

    // Without a record it appears at once.
    void construct(PlayStage* owner, const Vec2& position, u32 variant, const PlacementRecord* record);

    void update();
    void state_start();
    void state_wait();
    void state_home();
    s32 shot_variant() { return variant == 0; }

private:
    void appear();
    void aim();
    void fly();
};
static_assert(sizeof(HomingEnemy) == 224 && offsetof(HomingEnemy, carries_item) == 221);
