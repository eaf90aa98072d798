#pragma once

#include "runtime/shell/display.h"
#include "runtime/shell/settings.h"

#include <cstdlib>
#include <utility>

// A display of 640 x 480 pixels that needs no screen, once a process.
inline void open_offscreen_display() {
    static bool open = false;
    if (std::exchange(open, true)) return;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    g_cfg.widescreen = false;
    g_cfg.window_scale = 1;
    display_open();
}
