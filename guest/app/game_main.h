#pragma once

#include "guest/kernel/strings.h"

// The path of a stage definition to play in place of the game's own; empty in play.
constexpr Global<GameString> global_name{0x802D60CC};

namespace game {
s32 main();
}
