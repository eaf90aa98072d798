#pragma once

#include "runtime/core/types.h"

#include <vector>

// Makes the sounds and the music of the sample from simple tones.

constexpr u32 kRate = 32000;

enum Waveform { kSine, kTriangle, kReed, kNoise, kSaw, kCrackle };  // kCrackle: noise of which little is left

struct Tone {
    Waveform waveform;
    f32 start, length;  // seconds
    f32 from, to;       // Hz; for noise, how often it takes a new value
    f32 volume = 1;
    f32 attack = 0.004, decay = 5;
    f32 pan = 0;   // -1 left, 1 right
    u32 seed = 1;  // of noise
};

struct Noise {
    u32 state = 1;
    f32 next() { return f32(s32(state = state * 1664525 + 1013904223)) / 0x1p31f; }
};

struct Tape {
    std::vector<f32> left, right;

    explicit Tape(u32 frames) : left(frames), right(frames) {}

    // What would sound after the tape's end is left out.
    void add(const Tone& tone, u32 later = 0);
};

f32 saw(f32 phase, f32 step);  // at a place in its wave, from 0 to 1, of which a sample is one step
std::vector<s16> samples(const std::vector<f32>& values, f32 level);  // what is too loud is cut
