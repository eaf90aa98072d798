#include "guest/platform/vi.h"
#include "runtime/shell/display.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

TEST(Vi, RetracesPaceTheGameAndShowWhatWasFlushed) {
    using Clock = std::chrono::steady_clock;
    setenv("VI_HZ", "500", 1);
    VIInit();
    u64 shown = display_frame_number();
    Clock::time_point start = Clock::now();
    for (u32 i = 0; i < 20; ++i) {
        VISetNextFrameBuffer(nullptr);
        if (i % 2) VIFlush();
        VIWaitForRetrace();
    }
    EXPECT_GE(Clock::now() - start, std::chrono::milliseconds(19 * 2));
    EXPECT_EQ(display_frame_number() - shown, 10u);
}
