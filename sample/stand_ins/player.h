#pragma once

#include "sample/stand_ins/play_stage.h"

// Flies and fires as the controller says. Left alone for a while it fights by itself and flies after the next item.
struct SampleFighter : SamplePlayer {
    static constexpr Address kTable = 0x803BF1C0;

    void construct(PlayStage* owner, const Vec2& position);
    void update();

private:
    void steer(u32 buttons);
    void fly();
    void add_options();
};
static_assert(sizeof(SampleFighter) == sizeof(PlayerObject));
