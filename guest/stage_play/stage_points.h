#pragma once

#include "guest/kernel/vector.h"

// Where the player can come back in a stage. The main stages have a list each, from left to right.
struct StagePoint {
    be_s32 x, y;
    be_s32 view[2];  // how far the view goes up and down there
};
static_assert(sizeof(StagePoint) == 16);

constexpr Global<GuestVector<GuestVector<StagePoint>>> stage_point_table{0x802D7AD4};
