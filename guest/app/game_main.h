#pragma once

#include "guest/kernel/strings.h"

// The path of a stage definition to play in place of the game's own; empty in play.
constexpr Global<GameString> chosen_definition{0x802D60CC};
u32 plays_chosen_definition();

namespace game {
s32 main();
}
