#pragma once

#include "guest/stage_objects/hopping_shooter.h"

// It leaves to chance how high it hops, where to, and when it stops to fire: it then turns its gun over half a circle.
struct TerrainRandomShooter : HoppingShooter<TerrainRandomShooter> {
    static constexpr Address kTable = 0x8023F410;
    static const HoppingNumbers kNumbers;

    enum SweepPhase : s32 { kSweeping = 11 };

    be_s32 steady_hops;  // left before it chooses its direction anew at each landing
    be_s32 wall_pause;
    Sweep sweep_state;
    u8 carries_item;

    void begin() { steady_hops = 3; }
    void land();
    void fire();

private:
    void begin_sweep();
};
static_assert(sizeof(TerrainRandomShooter) == 252 && offsetof(TerrainRandomShooter, steady_hops) == 224 &&
              offsetof(TerrainRandomShooter, carries_item) == 248);
