#pragma once

#include "runtime/core/types.h"

// What the player chooses in the options. Easier games than the normal one end with the first loop; in harder ones each
// step counts like a loop that was played.
enum Difficulty : u32 {
    kEasiestGame,  // there are no bullets
    kEasyGame,     // bullets can be shot
    kNormalGame,
    kHardGame,
    kHardestGame,
    kDifficulties,
};
