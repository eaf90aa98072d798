#include "guest/online/online_services.h"

#include "guest/kernel/heap.h"
#include "guest/platform/os.h"

#include <gtest/gtest.h>

TEST(OnlineServices, CountsTheRequestsOfTheLastFiveMinutes) {
    u32 now = u32(OSGetTime() / kTicksPerSecond);
    const u32 times[10] = {now, now - 200, now - 290, 0, now - 310, now - 100000, now + 60, 1, 0xFFFFFFFF, now};
    std::copy(std::begin(times), std::end(times), std::begin(save_data->request_times));
    EXPECT_EQ(online_recent_request_count(), 4u);
}
