#pragma once

#include "runtime/audio/commands.h"

#include <array>
#include <random>

// What scores calculate with: some variables belong to a track, some to the score, some to all of them.
struct Variables : std::array<s16, 16> {
    Variables() { fill(-1); }
};

// What all scores that play have in common.
struct ScoreCommons {
    Variables variables;
    std::minstd_rand random;
    u32 notes = 0;  // that sound in all of them

    s32 random_between(s32 one, s32 other);  // these included
};

bool is_comparison(u8 calculation);
bool compare(u8 calculation, s32 value, s32 operand);
s32 calculate(u8 calculation, s32 value, s32 operand, ScoreCommons& commons);  // unknown ones leave the value
