#pragma once

#include "runtime/core/types.h"

union SDL_Event;

// The player's hands: keyboard and game controllers as one controller, whichever the player uses.

// clang-format off
enum HostButton : u32 {
    kLeft = 1 << 0, kRight = 1 << 1, kDown = 1 << 2, kUp = 1 << 3,
    kA = 1 << 4, kB = 1 << 5, kX = 1 << 6, kY = 1 << 7,  // A confirms, B goes back
    kL = 1 << 8, kR = 1 << 9,
    kPlus = 1 << 10, kMinus = 1 << 11, kHome = 1 << 12,
    kFastForward = 1 << 20,
};
// clang-format on

struct HostInput {
    u32 buttons;
    f32 left_x, left_y, right_x, right_y;  // the sticks, -1 to 1; up is positive
};

// Both on the host's main thread. input_open comes before display_open: it drops all events that wait, and the player
// may close a window as soon as it is there. The window's loop passes every event on: input_event also turns fullscreen
// on and off (g_cfg.fullscreen).
void input_open();
void input_event(const SDL_Event& event);

// What is held. A press or release that came and went since the last call still counts.
HostInput input_read();

// How much faster than the console the game runs now: the speed setting, more while fast-forward is held.
f64 play_speed();
