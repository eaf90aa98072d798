#pragma once

#include "guest/kernel/lists.h"

struct PlayStage;

// Starts to shake the screen when its turn comes.
struct ShakeAction : TaskNode {
    static constexpr Address kTable = 0x80242DC8;

    Ptr<PlayStage> stage;
    be_f32 decay, strength;

    void construct(PlayStage* stage, f32 strength, f32 decay);
    void run();
};
static_assert(sizeof(ShakeAction) == 28);
