#pragma once

#include "runtime/audio/wave.h"

// Brings a wave to the output's rate, on a curve through the two samples around each place and their neighbours.
class Resampler {
public:
    static constexpr u32 kBlock = 512;              // the most frames at once
    static constexpr u32 kPitchBlock = kBlock / 4;  // and where set_pitch is used

    void start(const Wave& wave);
    void set_pitch(f32 factor);
    // Each channel goes into a row of its own -> how many frames. Less than asked: the sound has ended. Rows are
    // written in fours, so that their length must be a multiple.
    u32 read(f32* rows, u32 row_length, u32 count);
    const Wave& wave() const { return reader.wave(); }
    bool has_ended() const { return !wave().loops() && rest == 0; }

private:
    static constexpr u64 kOne = 1ull << 32;  // a frame, where places between frames are counted
    static constexpr u32 kTaps = 4, kRow = kBlock * (Wave::kHighestRate / kSampleRate) + 2 * kTaps;
    static constexpr u32 kHighestPitch = Wave::kHighestRate / kSampleRate * (kBlock / kPitchBlock);  // frames a step

    WaveReader reader;
    u64 step, place;  // place is that of the next output frame after the second frame held
    u64 rest;         // frames from there to the sound's end
    u32 held;         // frames that are decoded already and still needed
    s16 frames[Wave::kChannels][kTaps];
};
