#pragma once

#include "runtime/audio/wave.h"

#include <memory>
#include <span>
#include <vector>

// What an instrument plays for some keys and velocities.
struct Region {
    struct Limits {
        u8 lowest, highest;

        bool hold(u8 number) const { return lowest <= number && number <= highest; }
    };

    Limits keys, velocities;
    Wave wave;
    u8 key;  // at which the wave sounds as it is
    f32 volume;
    f32 pan;             // as for Wave::sides
    bool plays_through;  // the end of a note's length doesn't release it
};

using Instrument = std::vector<Region>;

struct Bank {
    std::vector<Instrument> instruments;
    std::vector<std::vector<be_s16>> samples;  // of waves that were decoded beforehand
};

// Notes for the instruments of a bank. The commands lie in the game's file, where nothing may change them.
struct Score {
    std::span<const u8> commands;
    u32 start;
    std::shared_ptr<const Bank> bank;
    f32 volume = 1;
};
