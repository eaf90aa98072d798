#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// Flies to the left in a wave, over the ground, and shoots at the player.
struct WaveShooterEnemy : StageObject {
    static constexpr Address kTable = 0x8023F6F0;

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    u8 carries_item;
    be_f32 wave_phase, wave_step;  // in degrees
    Vec2 wave_middle;              // only its height counts
    Vec2 last_place;               // where it left itself: whoever moves it moves its wave, too
    FireTimer fire_timer;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);

    void update();
    void init();
    void act();
};
static_assert(sizeof(WaveShooterEnemy) == 248 && offsetof(WaveShooterEnemy, fire_timer) == 236);
