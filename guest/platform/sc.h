#pragma once

#include "runtime/core/types.h"

// The console's system settings, as far as the game asks for them.

u32 SCGetLanguage();
u32 SCGetAspectRatio();  // 0: 4:3, 1: 16:9
u32 SCGetSoundMode();    // 0: mono, 1: stereo, 2: surround
u32 sc_get_config_word();
