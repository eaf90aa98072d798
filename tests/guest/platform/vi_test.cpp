/*
 * Checks in a process of its own that retraces keep their pace and that a frame is shown only
 * after a flush.
 */
#include "guest/platform/vi.h"
#include "runtime/shell/display.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

static void play_20_frames() {
    using Clock = std::chrono::steady_clock;
    // 500 retraces a second are 2 ms each, so 20 take at least 40 ms. Must be set before VIInit().
    setenv("VI_HZ", "500", 1);
    Clock::time_point start = Clock::now();
    VIInit();
    u64 shown = display_frame_number();
    for (u32 i = 0; i < 20; ++i) {
        VISetNextFrameBuffer(nullptr);
        if (i % 2) VIFlush();
        VIWaitForRetrace();
    }
    EXPECT_GE(Clock::now() - start, std::chrono::milliseconds(20 * 2));
    EXPECT_EQ(display_frame_number() - shown, 10u);
    // A failed expectation in the child reaches the parent only as the exit code.
    std::_Exit(testing::Test::HasFailure());
}

// In a fresh process, where the clock starts with the test.
TEST(Vi, RetracesPaceTheGameAndShowWhatWasFlushed) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(play_20_frames(), testing::ExitedWithCode(0), "");
}
