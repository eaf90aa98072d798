#pragma once

#include "guest/stage_play/play_stage.h"

// An empty stage, one screen wide and high: it runs what is added to it, in the order of the game's own stage.
struct SampleStage : PlayStage {
    static constexpr Address kTable = 0x803BF0C0;

    void construct();
    void* destroy(s32 flag);
    void update();

    void add_player(PlayerObject* player);
};
