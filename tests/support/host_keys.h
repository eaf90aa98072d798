#pragma once

#include "runtime/shell/input.h"

#include <SDL.h>

// The player's keyboard, as the window reports it.
inline void key(SDL_Scancode scancode, bool down, u16 modifiers = 0) {
    SDL_Event event{};
    event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.scancode = scancode;
    event.key.keysym.mod = modifiers;
    input_event(event);
}

inline void release_all_keys() {
    for (int k = 0; k < SDL_NUM_SCANCODES; ++k) key(SDL_Scancode(k), false);
    input_read();
}
