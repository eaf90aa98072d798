#pragma once

#include "runtime/core/memory.h"

// The game's random generator, an MT19937. Recorded plays depend on the exact sequence and number of draws.
struct MtRandom {
    Ptr<be_u32> words;  // 624 words of state
    be_s32 left;
    be_u32 seeded;
    Ptr<be_u32> cursor;

    void construct();
    void* destroy(s32 flag);

    void seed(u32 seed);
    u32 next_u32();
    f32 next_float(f32 lo, f32 hi);  // hi can occur; lo = hi draws too
};
static_assert(sizeof(MtRandom) == 16);

constexpr Global<Ptr<MtRandom>> random_generator{0x8039A5D0};
