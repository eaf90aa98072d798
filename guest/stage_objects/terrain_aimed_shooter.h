#pragma once

#include "guest/stage_objects/hopping_shooter.h"

// After every third hop it fires a fan of bullets at the player.
struct TerrainAimedShooter : HoppingShooter<TerrainAimedShooter> {
    static constexpr Address kTable = 0x8023F378;
    static const HoppingNumbers kNumbers;

    enum SweepPhase : s32 { kSweepStart = 20, kSweeping = 21 };  // nothing enters them

    be_s32 wall_pause;
    Sweep sweep_state;
    u8 carries_item;

    void begin() { bounce = 1; }  // the first time, two hops are enough
    void land();
    void fire();

private:
    void fire_fan();
    void begin_sweep();
};
static_assert(sizeof(TerrainAimedShooter) == 248 && offsetof(TerrainAimedShooter, wall_pause) == 224 &&
              offsetof(TerrainAimedShooter, carries_item) == 244);
