#pragma once

#include "guest/app/draw_commands.h"
#include "guest/app/video_system.h"

// Draws a buffer's records in the order of their keys.
void render_pass(VideoSystem* video, DrawCommandBuffer* buffer);

// Then moves the 640 x 480 picture into the target's texture and clears the screen. Without a texture there, nothing
// is drawn.
void render_pass_with_copy(VideoSystem* video, DrawCommandBuffer* buffer, TextureSlot* target);
