#pragma once

#include "guest/object_framework/stage_object.h"

// Times an enemy's shots, with a little chance:
//     fire_timer.init(180 - 4 * rank_level, 96, 0);
//     fire_timer.tick(this, 0);
struct FireTimer {
    be_s32 period;  // negative: never
    be_s32 countdown;
    be_s32 jitter;  // where the countdown ends: -16 to 15

    void init(s32 period, s32 range, s32 offset);  // the first shot comes up to range frames later
    bool tick(StageObject* shooter, s32 variant);  // -> whether time is up, also when the shooter is null or holds fire
};
static_assert(sizeof(FireTimer) == 12);

f32 aiming_error();  // in degrees, by chance
