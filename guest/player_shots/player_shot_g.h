#pragma once

#include "guest/object_framework/simple_object.h"

// Hits everything on the screen, once. When the player leaves the stage, a wider one also takes what lies beside it.
struct PlayerShotG : SimpleObject {
    static constexpr Address kTable = 0x8023EC38;

    u8 wide;

    void construct(PlayStage* owner, u8 wide);

    void update();
};
static_assert(sizeof(PlayerShotG) == 176);
