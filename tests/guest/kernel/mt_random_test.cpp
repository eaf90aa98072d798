/*
 * Compares the generator draw by draw with std::mt19937 as the reference.
 */
#include "guest/kernel/mt_random.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

#include <random>

TEST(MtRandom, DrawsTheKnownSequence) {
    auto* random = create<MtRandom>();
    std::mt19937 known;  // unseeded, both begin alike
    for (u32 seed : {5489u, 0u, 1u, 0xFFFFFFFFu}) {
        for (int i = 0; i < 2000; ++i) ASSERT_EQ(random->next_u32(), known()) << "draw " << i;
        random->seed(seed);
        known.seed(seed);
    }
}

TEST(MtRandom, NumbersInARange) {
    auto* random = create<MtRandom>();
    std::mt19937 known;
    for (int i = 0; i < 2000; ++i) {
        // One draw divided by 2 to the 32nd is stretched over the range: 0x80000000 gives 0.5,
        // times 5 is 2.5, less 2 is 0.5.
        f32 expected = -2 + f32(known() / 4294967296.0) * 5;
        ASSERT_EQ(random->next_float(-2, 3), expected);
    }
    EXPECT_EQ(random->next_float(7, 7), 7);
    known.discard(1);
    EXPECT_EQ(random->next_u32(), known()) << "an empty range draws, too";
}
