#include "guest/stage_play/stage_points.h"
#include "tests/support/menu.h"

namespace {

class Title : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        save_data->unlocked = 0;
        stage_point_table->destroy(-1);
        stage_point_table->resize(5);
        for (u32 points = 0; GuestVector<StagePoint> & list : stage_point_table.get()) list.resize(++points);
    }
};

}  // namespace

TEST_F(Title, LeadsToTheChosenPlay) {
    open_menu();
    press_all({kUpButton, kDownButton, kDownButton, kDownButton, kUpButton, kConfirmButton | kDownButton});
    EXPECT_EQ(title->choice, TitleScreen::kPlayRanked);
    press(kConfirmButton);
    EXPECT_TRUE(run_to_end(60));
    EXPECT_EQ(setup->kind, kRankedPlay);
    EXPECT_EQ(setup->stage, 1);
}

TEST_F(Title, ShowsTheOpeningToThoseWhoWait) {
    run_frames(30);
    press(kUpButton);
    EXPECT_TRUE(run_to_end(1000));
    EXPECT_EQ(setup->kind, kOpening);

    open_title();
    open_menu();
    run_frames(800);
    press(kBButton);
    EXPECT_FALSE(run_to_end(800));
    EXPECT_TRUE(run_to_end(200));
    EXPECT_EQ(setup->kind, kOpening);
}

TEST_F(Title, AnnouncesWhatIsNewOnce) {
    auto frames_until_title = [&] {
        u32 frames = 0;
        while (!title->menu && frames < 500) run_frame(), ++frames;
        return frames;
    };
    u32 usual = frames_until_title();
    save_data->reached_loop = 1;
    for (bool is_news : {true, false}) {
        title->finish();
        run_frame();
        open_title();
        u32 frames = frames_until_title();
        EXPECT_EQ(save_data->unlocked, 1);
        if (is_news) EXPECT_GT(frames, usual + 10);
        else EXPECT_EQ(frames, usual);
    }
}

TEST_F(Title, JourneysBeginWhereThePlayerHasBeen) {
    save_data->reached_stage = 3, save_data->reached_checkpoint = 2;
    open_menu();
    press(kConfirmButton);
    EXPECT_EQ(title->menu->state, kPaused);
    press_all({kUpButton, kConfirmButton});
    EXPECT_EQ(title->menu->state, kRunning);
    press_all({kConfirmButton, kDownButton, kDownButton, kDownButton, kRightButton, kRightButton, kRightButton});
    press(kConfirmButton);
    EXPECT_TRUE(run_to_end(60));
    EXPECT_EQ(setup->kind, kJourney);
    EXPECT_EQ(setup->loop, 0);
    EXPECT_EQ(setup->stage, 3);
    EXPECT_EQ(setup->checkpoint, 2);
}

TEST_F(Title, DamagedProgressLeavesTheStagesTheirStartPoints) {
    save_data->reached_loop = 2, save_data->reached_stage = 1, save_data->reached_checkpoint = 0x7FFFFFFF;
    save_data->bring_into_range();
    auto* answer = static_cast<StageSelectPage::Answer*>(game_new(sizeof(StageSelectPage::Answer)));
    auto points = [&](u32 loop) {
        auto* page = create<StageSelectPage>(title->controls, answer);
        page->loop = loop;
        page->build(loop);
        std::string counts;
        for (GuestVector<Vec2>& row : page->rows) counts += std::to_string(row.size());
        delete_node(page);
        return counts;
    };
    EXPECT_EQ(points(1), "1234561");
    EXPECT_EQ(points(2), "121");
    save_data->reached_loop = save_data->reached_stage = save_data->reached_checkpoint = 0;
    EXPECT_EQ(points(0), "111") << "everybody can begin";
}

TEST_F(Title, AllLoopsAreShownToWhoKnowsHowToAsk) {
    save_data->reached_loop = 40, save_data->reached_stage = 1;
    save_data->more_pages = 0;
    auto* answer = static_cast<StageSelectPage::Answer*>(game_new(sizeof(StageSelectPage::Answer)));
    run_frame();
    auto* page = create<StageSelectPage>(title->controls, answer);
    EXPECT_EQ(page->last_loop, 2);
    title->controls->held = kRightButton;
    for (u32 i = 0; i < 400; ++i) {
        title->controls->previous = i == 0 ? 0u : u32(kRightButton);
        page->tick();
    }
    EXPECT_EQ(save_data->more_pages, 1);
    EXPECT_EQ(page->last_loop, 29);
    EXPECT_GT(page->loop, 2);
    delete_node(page);
}
