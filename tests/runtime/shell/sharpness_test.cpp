#include "runtime/shell/sharpness.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr s32 kMinute = 3600;

// Frames on a machine that is late with whatever is larger than this. -> how many were
s32 play(Sharpness& sharpness, s32 frames, s32 window, s32 machine) {
    s32 late = 0;
    for (s32 i = 0; i < frames; ++i) {
        bool is_late = std::min(sharpness.most, window) > machine;
        sharpness.judge(is_late, window);
        late += is_late;
    }
    return late;
}

}  // namespace

TEST(Sharpness, ASlowMachineSoonDrawsWhatItCanAndIsSeldomLateAgain) {
    Sharpness sharpness;
    EXPECT_LE(play(sharpness, kMinute / 2, 3, 1), 60);
    EXPECT_EQ(sharpness.most, 1);
    EXPECT_LE(play(sharpness, 4 * 60 * kMinute, 3, 1), 60);  // a whole evening
    EXPECT_LE(play(sharpness, kMinute, 2, 1), 10);           // in a smaller window
}

TEST(Sharpness, AMachineThatWasBusyDrawsSharplyAgain) {
    Sharpness sharpness;
    play(sharpness, kMinute / 60, 3, 0);
    EXPECT_LT(sharpness.most, 3);
    play(sharpness, 6 * kMinute, 3, 3);
    EXPECT_GE(sharpness.most, 3);

    play(sharpness, kMinute / 30, 5, 0);  // for longer, in a large window
    EXPECT_EQ(sharpness.most, 1);
    play(sharpness, 20 * kMinute, 5, 5);
    EXPECT_GE(sharpness.most, 5);
}

TEST(Sharpness, SingleLateFramesChangeNothing) {
    Sharpness sharpness;
    for (s32 i = 0; i < kMinute; ++i) sharpness.judge(i % 12 == 0, 2);
    EXPECT_GE(sharpness.most, 2);
}
