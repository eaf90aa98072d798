#pragma once

#include "runtime/core/types.h"

// The head of a bitmap file, as far as the game reads it. The palette follows it, 4 bytes a colour, and then the rows,
// the lowest first and without padding.
struct BitmapHeader {
    static constexpr u32 kSize = 54;

    u32 width, height;
    u32 bits;     // a pixel; how it is packed counts into it, so that a packed bitmap has an unknown number
    u32 colours;  // of the palette

    void read(const u8* file) {
        width = little_endian(file + 18), height = little_endian(file + 22), bits = little_endian(file + 28);
        colours = little_endian(file + 46);
        if (colours == 0 && (bits == 4 || bits == 8)) colours = 1 << bits;
    }
};
