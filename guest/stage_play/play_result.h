#pragma once

#include "guest/kernel/vector.h"

// How a play has ended. Its stage fills this in for whoever had it made.
struct PlayResult {
    be_u32 ended;
    be_u32 score;
    be_u32 stage, loop;                 // that it ended in
    GuestVector<be_u32> score_history;  // after each loop
};
static_assert(sizeof(PlayResult) == 28);
