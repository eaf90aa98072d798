#pragma once

#include "runtime/audio/wave.h"

// The level of a note, which follows its envelope. It is counted in decibels.
class Level {
public:
    static constexpr u32 kStep = kSampleRate / 250;  // frames from one change to the next

    void start(const Envelope& envelope);
    void advance();
    void release() { stage = kRelease; }
    f32 gain() const;
    bool is_released() const { return stage == kRelease; }
    bool is_steady() const { return stage != kRelease && decibels == 0 && sustain == 0; }  // full until its release
    bool is_silent() const;                                                                // for good

private:
    enum Stage { kAttack, kHold, kDecay, kRelease };

    Stage stage;
    f32 decibels;
    f32 attack;  // a factor for each step; decay and release are decibels
    f32 decay, sustain, fall;
    u32 hold;  // steps
};
