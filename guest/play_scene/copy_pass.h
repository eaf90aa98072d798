#pragma once

#include "runtime/core/memory.h"

// Whether frames draw the play field anew. While it is 0, the last picture stands still under whatever covers it.
constexpr Global<u8> play_scene_copy_pass_flag{0x80398CB4};
