#include "guest/online/online_services.h"

#include "guest/data/text_table.h"
#include "guest/home_menu/home_menu.h"
#include "guest/kernel/heap.h"
#include "guest/platform/os.h"

#include <gtest/gtest.h>

TEST(OnlineServices, ScreensGetTheirAnswerAtOnce) {
    home_menu = static_cast<HomeMenu*>(game_new(sizeof(HomeMenu)));
    home_menu->set_enabled(1);
    auto* services = create<OnlineServices>(1, nullptr);
    EXPECT_TRUE(services->error && !services->busy);
    services->run();
    EXPECT_EQ(g_online_message.get(), text_get(49));
    EXPECT_FALSE(home_menu->is_enabled());
    delete_node(services);
    EXPECT_TRUE(home_menu->is_enabled());
}

TEST(OnlineServices, CountsTheRequestsOfTheLastFiveMinutes) {
    u32 now = u32(OSGetTime() / kTicksPerSecond);
    const u32 times[10] = {now, now - 200, now - 290, 0, now - 310, now - 100000, now + 60, 1, 0xFFFFFFFF, now};
    std::copy(std::begin(times), std::end(times), std::begin(save_data->request_times));
    EXPECT_EQ(online_recent_request_count(), 4u);
}
