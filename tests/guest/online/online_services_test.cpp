#include "guest/online/online_services.h"

#include "guest/data/text_table.h"
#include "guest/home_menu/home_menu.h"
#include "tests/support/ranking_service.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

using Record = SaveData::OnlineRecord;

Record record_of(const char* name, s32 score) {
    Record record{};
    std::strncpy(record.name, name, sizeof record.name);
    record.difficulty = 3;
    record.score = score;
    return record;
}

class Online : public testing::Test {
protected:
    void SetUp() override {
        text_table_fill();
        home_menu = static_cast<HomeMenu*>(game_new(sizeof(HomeMenu)));
        home_menu->set_enabled(1);
        save_data->construct();
        for (be_u32& time : save_data->request_times) time = 0;
        ranking_service = {.there = true, .own_rank = 12};
        for (int i = 1; i <= 40; ++i) ranking_service.rows.push_back(record_of("somebody", i));
        g_online_message = "";
    }
    void TearDown() override {
        delete_node(services);
        EXPECT_TRUE(home_menu->is_enabled());
        EXPECT_EQ(ranking_service.blocks, 0u);
        ranking_service = {};
        game_delete(home_menu);
        home_menu = nullptr;
    }

    // As the screens wait.
    void connect(u8 category_set = 1, const char* name = "PLAYER\0") {
        services = create<OnlineServices>(category_set, name);
        wait();
    }
    void wait() {
        for (int frame = 0; services->busy && frame < 20; ++frame) services->tick();
        EXPECT_FALSE(services->busy);
        services->tick();
    }
    u32 fetch_rows(s32 limit) {
        u32 started = services->start_rows_download(3, limit, rows, row_count);
        wait();
        return started;
    }

    OnlineServices* services = nullptr;
    Record* rows = static_cast<Record*>(game_new(50 * sizeof(Record)));
    be_s32* row_count = static_cast<be_s32*>(game_new(sizeof(be_s32)));
    be_u32* own_rank = static_cast<be_u32*>(game_new(sizeof(be_u32)));
};

}  // namespace

TEST_F(Online, WithoutANetworkScreensGetTheirAnswerAtOnce) {
    ranking_service = {};
    services = create<OnlineServices>(1, nullptr);
    EXPECT_TRUE(services->error && !services->busy);
    services->tick();
    EXPECT_EQ(g_online_message.get(), text_get(49));
    EXPECT_FALSE(home_menu->is_enabled());
}

TEST_F(Online, ScreensFetchTheirRankAndTheRanking) {
    connect(0, "AB-12\0x!");
    EXPECT_FALSE(services->error);
    EXPECT_EQ(ranking_service.player, "AB 12 x ");
    EXPECT_TRUE(save_data->online_used);

    EXPECT_TRUE(services->start_own_rank_download(3, own_rank));
    EXPECT_FALSE(services->start_rows_download(4, 50, rows, row_count));
    wait();
    EXPECT_FALSE(services->error);
    EXPECT_EQ(*own_rank, 12u);
    EXPECT_EQ(ranking_service.category, 23u);

    EXPECT_TRUE(fetch_rows(50));
    EXPECT_FALSE(services->error);
    EXPECT_EQ(*row_count, 40);
    EXPECT_EQ(rows[39].score, 40);
    EXPECT_EQ(online_recent_request_count(), 2u);
}

TEST_F(Online, NoMoreRowsThanAskedForAndNoNameWithoutAnEnd) {
    std::memset(ranking_service.rows[29].name, 'x', sizeof(Record::name));
    connect();
    fetch_rows(30);
    EXPECT_EQ(ranking_service.row_limit, 30);
    EXPECT_EQ(*row_count, 30);
    EXPECT_EQ(std::strlen(rows[29].name), 15u);
    EXPECT_EQ(rows[30].score, 0);
}

TEST_F(Online, AnUploadGoesOutUnderAGoodNameOnly) {
    connect();
    Record record = record_of("FIRST", 100), other = record_of("OTHER", 200);
    EXPECT_TRUE(services->start_record_upload(&record));
    EXPECT_FALSE(services->start_record_upload(&other));
    wait();
    EXPECT_FALSE(services->error);
    ASSERT_EQ(ranking_service.submitted.size(), 1u);
    EXPECT_EQ(std::memcmp(&ranking_service.submitted[0], &record, sizeof record), 0);
    EXPECT_EQ(ranking_service.category, 123u);

    ranking_service.bad_name = "OTHER   ";
    services->start_record_upload(&other);
    wait();
    EXPECT_TRUE(services->error);
    EXPECT_EQ(g_online_message.get(), text_get(43));
    EXPECT_EQ(ranking_service.submitted.size(), 1u);
    EXPECT_EQ(online_recent_request_count(), 1u);
}

// Whatever fails, it comes to an end: the screen waits for it, and shows why.
TEST_F(Online, EveryFailureReachesTheScreen) {
    enum Request { kConnect, kUpload, kRows, kOwnRank };
    constexpr struct {
        const char* failing;
        Request request;
        u32 message = 47;
        s32 number = 29000;
    } kCases[] = {
        {"SOStartup", kConnect, 49},
        {"dwc_match_process", kConnect},
        {"dwc_records_get_status", kConnect, 43, -1},
        {"dwc_records_init", kConnect},
        {"dwc_name_check_start", kUpload},
        {"dwc_name_check_process", kUpload},
        {"dwc_records_start_submit", kUpload},
        {"dwc_records_process", kUpload},
        {"dwc_records_get_state", kUpload},
        {"dwc_records_start_query_b", kRows},
        {"dwc_records_process", kRows},
        {"dwc_records_result_get_value_a", kRows},
        {"dwc_records_result_get_list", kRows},
        {"dwc_records_start_query_b", kOwnRank},
        {"dwc_records_get_state", kOwnRank},
        {"dwc_records_result_get_value_b", kOwnRank},
    };
    Record record = record_of("PLAYER", 100);
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.failing);
        g_online_message = "";
        ranking_service.error_code = -29000;
        if (c.request == kConnect) ranking_service.failing = c.failing;
        connect();
        if (c.request != kConnect) {
            EXPECT_FALSE(services->error);
            ranking_service.failing = c.failing;
            if (c.request == kUpload) services->start_record_upload(&record);
            if (c.request == kRows) services->start_rows_download(3, 50, rows, row_count);
            if (c.request == kOwnRank) services->start_own_rank_download(3, own_rank);
            wait();
        }
        EXPECT_TRUE(services->error);
        EXPECT_EQ(g_online_error_code, c.number);
        EXPECT_EQ(g_online_message.get(), text_get(c.message));
        ranking_service.failing.clear();
        delete_node(std::exchange(services, nullptr));
    }
}

TEST_F(Online, RowsWithoutDataAreAFailure) {
    ranking_service.rows[2].score = 0;
    connect();
    fetch_rows(50);
    EXPECT_TRUE(services->error);
    EXPECT_EQ(*row_count, 2);
}

TEST_F(Online, ErrorsHaveTheirMessages) {
    constexpr struct {
        s32 number;
        u32 error_class, message;
    } kCases[] = {{20100, 9, 49}, {20101, 0, 45}, {20102, 0, 44}, {20110, 0, 46}, {20999, 0, 44},
                  {21000, 0, 51}, {21000, 9, 54}, {23500, 0, 45}, {29001, 0, 48}, {31000, 0, 51},
                  {59999, 0, 49}, {60000, 0, 51}, {80429, 0, 51}, {80430, 0, 50}, {0, 0, 51}};
    connect();
    be_s32 number;
    for (const auto& c : kCases) {
        ranking_service.error_code = -c.number;
        ranking_service.error_class = c.error_class;
        EXPECT_EQ(online_check_error(services, &number), text_get(c.message)) << c.number;
        EXPECT_EQ(number, c.number);
    }
}

TEST_F(Online, RequestsOfTheLastFiveMinutesCount) {
    u32 now = u32(OSGetTime() / kTicksPerSecond);
    const u32 times[10] = {now, now - 200, now - 290, now - 1, now - 310, now - 100000, now + 60, 1, 0xFFFFFFFF, now};
    std::copy(std::begin(times), std::end(times), std::begin(save_data->request_times));
    connect();
    for (u32 count : {5, 6, 7, 8, 9, 10, 10}) {
        EXPECT_EQ(online_recent_request_count(), count);
        services->start_own_rank_download(0, own_rank);
        wait();
    }
    EXPECT_EQ(save_data->request_times[1], now - 200);
}
