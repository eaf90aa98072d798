#pragma once

#include "batch.h"

// The screen that the game draws on: larger than the console's, but in the console's units.
struct Screen {
    f32 clear_color[4] = {};

    void open(PictureSize size);  // with the game's OpenGL context current
    void draw();                  // what the batch holds

    // A part of the screen as a picture of its own. Cleared afterwards, the screen takes on the new size.
    std::shared_ptr<GpuPicture> copy(Area area, bool clear, PictureSize new_size);

    // Makes a copy ready for the window. Waits only when the graphics card is more than a frame behind.
    void finish(GpuPicture& frame);

private:
    std::shared_ptr<GpuPicture> picture;
    GLuint palettes;
    GLint transform;
    GLsync last_frame = nullptr;
    u64 frames = 0;  // finished

    void clear();
    void upload();
    Area pixels(Area area) const;
    void set_state(const DrawState& state);
};

extern Screen screen;

// Whoever only looks at every so many frames (DRAW_EVERY) has the others left out, but for those just before and after.
bool is_looked_at(u64 frame);
