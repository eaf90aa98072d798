/*
 * Draws random numbers from a block of state words on the heap. left counts down to the next
 * renewal of the block and cursor walks through it; each draw scrambles one word. A generator that
 * was never seeded seeds itself at its first draw.
 */
#include "guest/kernel/mt_random.h"

#include "guest/kernel/heap.h"

namespace {

constexpr u32 kStateWords = 624, kMiddle = 397;
constexpr Constant<f64> kRange{0x8039CF20};  // makes a draw a number from 0 to 1

// There are no polls in here: another thread may draw from the same generator.
void regenerate(be_u32* words) {
    // Works in place and must go upward: from i = 227 on, the index i + 397 wraps round to words
    // that are already new.
    for (u32 i = 0; i < kStateWords; ++i) {
        u32 y = (words[i] & 0x80000000) | (words[(i + 1) % kStateWords] & 0x7FFFFFFF);
        words[i] = words[(i + kMiddle) % kStateWords] ^ y >> 1 ^ (y & 1 ? 0x9908B0DF : 0);
    }
}

}  // namespace

GUEST_FUNCTION(800ADD10, MtRandom::construct)
void MtRandom::construct() {
    words = static_cast<be_u32*>(game_new_array(kStateWords * sizeof(be_u32)));
    // Makes the first draw renew the block, which also sets cursor; it has no value before that.
    left = 1;
    seeded = 0;
}

GUEST_FUNCTION(800ADD60, MtRandom::destroy)
void* MtRandom::destroy(s32 flag) {
    game_delete_array(words);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800ADDC0, MtRandom::seed)
void MtRandom::seed(u32 seed) {
    words[0] = seed;
    for (u32 i = 1; i < kStateWords; ++i) words[i] = seed = 1812433253 * (seed ^ seed >> 30) + i;
    left = 1;
    seeded = 1;
}

GUEST_FUNCTION(800AE370, MtRandom::next_u32)
u32 MtRandom::next_u32() {
    if (--left == 0) {
        if (!seeded) seed(5489);
        regenerate(words);
        // This draw uses the first word and 623 more bring left down to 1; the one after them
        // renews the block.
        left = kStateWords;
        cursor = words;
    }
    u32 y = *cursor;
    cursor = cursor + 1;
    y ^= y >> 11;
    y ^= y << 7 & 0x9D2C5680;
    y ^= y << 15 & 0xEFC60000;
    return y ^ y >> 18;
}

GUEST_FUNCTION(800AE3F0, MtRandom::next_float)
f32 MtRandom::next_float(f32 lo, f32 hi) {
    f32 part = f32(next_u32() * kRange);
    return lo + part * (hi - lo);
}

// Draws before it looks at n, so n = 0 and n = 1 advance the sequence too. For 0 the whole word is
// returned, which avoids a division by zero.
static u32 random_mod(MtRandom* random, u32 n) {
    u32 word = random->next_u32();
    return n ? word % n : word;
}
GUEST_FUNCTION(80051C10, random_mod)
