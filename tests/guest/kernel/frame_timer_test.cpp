/*
 * Counts how many frames the timer lets through, with skip_update asked before advance in each
 * frame.
 */
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

TEST(FrameTimer, TheRateIsThePartOfFramesWithAnUpdate) {
    for (f32 rate : {1.0f, 0.75f, 0.5f, 0.25f}) {
        auto* timer = create<FrameTimer>();
        timer->set_rate(rate);
        int updates = 0;
        for (int frame = 0; frame < 400; ++frame) {
            updates += !timer->skip_update();
            timer->advance();
        }
        EXPECT_NEAR(updates, 400 * rate, 1);
    }
}

TEST(FrameTimer, NothingIsSkippedWhileDisabled) {
    auto* timer = create<FrameTimer>();
    timer->set_rate(0.25f);
    while (!timer->skip_update()) timer->advance();
    // The loop stops on a frame to be skipped; without another advance, enable must bring that
    // same answer back.
    timer->disable();
    EXPECT_FALSE(timer->skip_update());
    timer->enable();
    EXPECT_TRUE(timer->skip_update());
}
