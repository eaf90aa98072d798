#pragma once

#include "gl.h"
#include "runtime/core/types.h"

#include <memory>

struct PictureSize {
    s32 width, height;
    bool operator==(const PictureSize&) const = default;
};

// A picture on the graphics card, its first row at the top: the screen that the game draws on, a copy of it that serves
// as a texture, or a finished frame. Pictures that nobody holds any more are used again.
struct GpuPicture {
    PictureSize size;
    GLuint texture, framebuffer;  // the framebuffer belongs to the game's context
    GLsync drawn;                 // set on a finished frame: the presentation waits for it
    GLsync shown;                 // set by the presentation: the next drawing waits for it
};

std::shared_ptr<GpuPicture> picture_create(PictureSize size);  // with unknown contents
