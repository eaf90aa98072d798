#pragma once

#include "guest/kernel/lists.h"

// Lets a model's colours run through 32 neighbouring colour tables and back. The model's owner keeps the cycle among
// its children and hands the palette on each frame:
//     model->set_palette(palette->current_palette());
struct PaletteCycle : TaskNode {
    static constexpr Address kTable = 0x8023E52C;

    be_s32 base;   // the first table; negative: the textures' own colours
    be_f32 phase;  // 0 to 64
    be_f32 step;

    void construct(s32 base, f32 step);
    void advance();
    const be_u16* current_palette();
};
static_assert(sizeof(PaletteCycle) == 28);

// The same for who counts the frames itself -> the table of the next one: 0 to 31 and back, each for two frames.
s32 next_palette_step(be_s32& frame);
