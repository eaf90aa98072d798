#pragma once

#include "runtime/core/types.h"

constexpr u32 kStages = 5;  // of a loop; higher numbers are extra stages

enum PlayKind : u32 {
    kJourney = 1,     // what it reaches is kept, and lost ones can be continued
    kRankedPlay = 2,  // is recorded
    kReplay = 3,      // of a recording
    kOpening = 4,     // no play: the opening is shown again
};

// What is to be played, and from where. The title screen fills it in.
struct PlaySetup {
    be_u32 kind;  // a PlayKind
    be_u32 loop, stage, checkpoint;
    be_s32 record_slot;  // of a replay
};
static_assert(sizeof(PlaySetup) == 20);
