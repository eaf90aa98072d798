#pragma once

#include "guest/stage_objects/hopping_shooter.h"

// It leaves to chance how high it hops, where to, and when it stops to fire: it then turns its gun and fires all around.
struct TerrainRandomShooter : HoppingShooter {
    static constexpr Address kTable = 0x8023F410;

    be_s32 steady_hops;  // left before it chooses its direction anew at each landing
    be_s32 wall_pause;   // no walls are noticed meanwhile
    Sweep sweep_state;
    u8 carries_item;

    void construct(PlayStage* owner, const Vec2& position, u8 on_ceiling, const PlacementRecord* record);  // or none

    void setup();
    void wait_on_screen();
    void act();
    Vec2 muzzle_point();

private:
    void act_in_phase();
    void land();
    void begin_sweep();
};
static_assert(sizeof(TerrainRandomShooter) == 252 && offsetof(TerrainRandomShooter, carries_item) == 248);
