#pragma once

#include "runtime/core/types.h"

// What comes into play along the sample's first stage, in the order of its places.

struct Placement {
    u32 type;  // see executable/collision.txt
    s32 x, y;  // in pixels of the map
    s16 param_a = 0, param_b = 0;
    s16 min_level = 0;
};

enum PlacedType : u32 {
    kLine = 0,       // formations
    kTwoWaves = 1,   // param_a: how far up and down
    kRow = 3,        // param_a: members, param_b: distance
    kLoops = 4,
    kHomer = 2,      // single enemies
    kSeeker = 5,
    kWaveShooter = 6,
    kExtraLife = 70,  // items; param_a: pickups
    kChainItem = 71,
};

constexpr Placement kFirstStage[] = {
    {kLine, 60, 200},
    {kLine, 340, 300},
    {kSeeker, 600, 170},
    {kSeeker, 640, 220},
    {kSeeker, 680, 270},
    {kRow, 900, 210, 5, 40},
    {kChainItem, 1000, 250, 3},
    {kTwoWaves, 1180, 230, 60},
    {kWaveShooter, 1500, 200},
    {kWaveShooter, 1500, 280, 0, 0, 10},
    {kLoops, 1640, 200},
    {kLoops, 1880, 290},
    {kHomer, 2160, 200},
    {kHomer, 2200, 260},
    {kRow, 2300, 190, 6, 36},
    {kRow, 2300, 300, 6, 36, 10},
    {kTwoWaves, 2640, 240, 80},
    {kExtraLife, 2800, 240, 1},
    {kSeeker, 2960, 170},
    {kSeeker, 3000, 310},
    {kLine, 3120, 200},
    {kLine, 3120, 280, 0, 0, 10},
    {kWaveShooter, 3500, 180},
    {kWaveShooter, 3540, 300},
    {kLoops, 3700, 240},
    {kTwoWaves, 4000, 230, 90},
    {kRow, 4340, 200, 8, 34},
    {kRow, 4340, 280, 8, 34},
    {kHomer, 4700, 180},
    {kHomer, 4700, 300},
};
