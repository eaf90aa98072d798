#pragma once

#include "guest/stage_play/play_stage.h"

// An empty stage, one screen wide and high. It scrolls and runs what is added to it, in the order of the real one, but
// nothing happens by itself.
struct SimpleStage : PlayStage {
    static constexpr Address kTable = 0x803BF0C0;  // filled with the first one

    void construct();
    void* destroy(s32 flag);
    void update();

    void add_player(PlayerObject* player);
};
