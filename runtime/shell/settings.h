#pragma once

#include "runtime/core/types.h"

#include <string>

// The player's settings: kestrix.ini, with the environment's overrides on top. A new key is a field here and a row in
// the table of settings.cpp; the row reads, checks, writes and explains it.

enum Grip : s32 { kRemote, kNunchuk, kClassic };  // how the player holds the console's controller

struct Settings {
    bool widescreen = false;
    bool vsync = true;
    bool fullscreen = false;  // F11 changes it while the game runs; the display follows
    s32 window_scale = 2;
    Grip controls = kRemote;
    bool swap_ab_xy = false;
    f64 speed = 1;
};

extern Settings g_cfg;

// Reads the first kestrix.ini that one of the folders holds. With none, writes one with all defaults into the last.
void settings_load(const std::string& working_folder, const std::string& program_folder);
