#pragma once

#include "guest/player/player_object.h"

// A player for others to aim at. It stands still; with a velocity it goes up and down.
struct SimplePlayer : PlayerObject {
    static constexpr Address kTable = 0x803BF100;  // filled with the first one

    void construct(PlayStage* owner, const Vec2& position);
    void update();
};
