#pragma once

#include "runtime/core/types.h"

#include <string>
#include <vector>

// Presses without hands, by the number of the shown frame: 120:A,300:RIGHT+B*30 presses A at frame 120 and holds right
// and B for 30 frames from frame 300 on. Without a length it's a tap of 4 frames.
struct ScriptedPress {
    u64 first, end;
    u32 buttons;
};

std::vector<ScriptedPress> script_parse(const std::string& script);  // what isn't understood is logged and left out

u32 scripted_buttons(u64 frame);  // of the environment variable AUTOPRESS
