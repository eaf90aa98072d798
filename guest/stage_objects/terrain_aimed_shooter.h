#pragma once

#include "guest/stage_objects/hopping_shooter.h"

// After every third hop it fires a fan of bullets at the player.
struct TerrainAimedShooter : HoppingShooter {
    static constexpr Address kTable = 0x8023F378;

    be_s32 wall_pause;  // no walls are noticed meanwhile
    Sweep sweep_state;
    u8 carries_item;

    void construct(PlayStage* owner, const Vec2& position, u8 on_ceiling, const PlacementRecord* record);

    void setup();
    void wait_on_screen();
    void act();
    Vec2 muzzle_point();

private:
    void act_in_phase();
    void land();
    void fire_fan();
    void begin_sweep();
};
static_assert(sizeof(TerrainAimedShooter) == 248 && offsetof(TerrainAimedShooter, carries_item) == 244);
