#pragma once

#include "guest/platform/strings.h"

constexpr Global<GameString> global_name{0x802D60CC};  // what the game was started with

namespace game {
s32 main();
}
