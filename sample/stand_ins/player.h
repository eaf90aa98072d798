#pragma once

#include "sample/stand_ins/play_stage.h"

// A ship that fights by itself: it flies after the next item, fires with its options and takes hits.
struct SampleFighter : SamplePlayer {
    static constexpr Address kTable = 0x803BF1C0;

    void construct(PlayStage* owner, const Vec2& position);
    void update();

private:
    void fly();
    void add_options();
};
