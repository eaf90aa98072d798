#pragma once

#include "guest/app/draw_commands.h"
#include "guest/app/video_system.h"

// Mirror flags are consumed: the stored command then holds negated scales, and drawing it again gives the same picture.
void render_draw_command(VideoSystem* video, DrawCommand* command);
void draw_fill_rect(VideoSystem* video, const FillRect* rect);
