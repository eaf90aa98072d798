#pragma once

#include "runtime/core/types.h"

#include <memory>

// The window. The host's main thread owns it, handles its events and presents the newest picture; the game draws on
// another thread, with an OpenGL context of its own, and is never kept waiting by a slow display.

void display_open();              // on the host's main thread
void display_run();               // likewise: events, input and presentation until the program ends
void display_use_game_context();  // on the thread that draws the game

// The size in pixels of the picture inside the window, 4:3 or 16:9. The game is drawn in this size.
struct PictureSize {
    s32 width, height;
    bool operator==(const PictureSize&) const = default;
};
PictureSize display_picture_size();

// A finished picture of the game.
struct Frame {
    u32 texture;
    PictureSize size;
    void* drawn;     // fence: the game's drawing is complete
    void* released;  // fence: the presentation no longer reads it
};

// From now on the window shows this frame; without one, black. Callable from any thread.
void display_show(std::shared_ptr<Frame> frame);

// How many frames have been shown: the number that scripted input and saved pictures go by.
u64 display_frame_number();
