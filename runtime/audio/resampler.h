#pragma once

#include "runtime/audio/wave.h"

// Volumes that move evenly.
struct Fade {
    Sides from, to;
    u32 length = 1;  // frames
    u32 done = 0;
};

// Brings a wave to the output's rate, on a curve through the two samples around each place and their neighbours.
// Its next frames are added to a sum of left and right frames in turn.
class Resampler {
public:
    static constexpr u32 kBlock = 512;              // the most frames at once
    static constexpr u32 kPitchBlock = kBlock / 4;  // and where set_pitch is used

    void start(const Wave& wave);
    void set_pitch(f32 factor);
    void add(f32* sum, const f32* gains, u32 count, Fade& fade);
    const Wave& wave() const { return reader.wave(); }
    bool has_ended() const { return !wave().loops() && rest == 0; }

private:
    using Row = f32[kBlock];

    static constexpr u64 kOne = 1ull << 32;  // a frame, where places between frames are counted
    static constexpr u32 kTaps = 4, kRow = kBlock * (Wave::kHighestRate / kSampleRate) + 2 * kTaps;
    static constexpr u32 kHighestPitch = Wave::kHighestRate / kSampleRate * (kBlock / kPitchBlock);  // frames a step

    u32 read(Row* rows, u32 count);  // less than asked: the sound has ended

    WaveReader reader;
    u64 step, place;  // place is that of the next output frame after the second frame held
    u64 rest;         // frames from there to the sound's end
    u32 held;         // frames that are decoded already and still needed
    s16 frames[Wave::kChannels][kTaps];
};
