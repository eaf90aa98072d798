#pragma once

#include "runtime/gx/picture.h"

// The window. The host's main thread owns it and handles its events, a second one presents the newest frame. The game
// draws on a third, with an OpenGL context of its own, and is never kept waiting by a slow display.

void display_open();                 // on the host's main thread
void display_run();                  // likewise: until the player closes it
void display_use_game_context();     // on the thread that draws the game
PictureSize display_picture_size();  // of the picture inside the window, 4:3 or 16:9

// The game draws at a whole multiple of the console's screen, at least as high as the window's picture: a pixel has the
// same size wherever it is. On a machine that can't keep up the multiple is smaller. The window then shows the finished
// picture in its own size and shape.
PictureSize display_drawing_size();

// From now on the window shows this frame, or black without one. Like the drawing size, for guest threads.
void display_show(std::shared_ptr<GpuPicture> frame, bool late);

// How many frames have been shown: the number that scripted input and saved pictures go by.
u64 display_frame_number();
