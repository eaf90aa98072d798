/*
 * Runs the rankings screen inside a play scene, from its local tables to the online ones, and
 * checks what the player's buttons and a faked ranking service make of it. SetUp() fills the table
 * of difficulty 1 with known scores, open() or take_in() puts a screen into the scene, and press()
 * then steers it. Online requests are done by workers, so those tests have to use wait_for().
 */
#include "guest/scenes/widget_screen.h"
#include "guest/data/text_table.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/controller_buttons.h"
#include "guest/kernel/worker.h"
#include "guest/online/online_services.h"
#include "guest/platform/vi.h"
#include "guest/saves/save_manager.h"
#include "guest/scenes/ranking_items.h"
#include "tests/support/play.h"
#include "tests/support/ranking_service.h"

#include <cstdlib>

namespace {

class Rankings : public PlayTest {
protected:
    static void SetUpTestSuite() {
        // Has to be set before the base class sets up the suite; the high rate keeps the waits for
        // a retrace in wait_for() short.
        setenv("VI_HZ", "1000", 1);
        PlayTest::SetUpTestSuite();
    }
    void SetUp() override {
        PlayTest::SetUp();
        text_table_fill();
        home_menu = static_cast<HomeMenu*>(game_new(sizeof(HomeMenu)));
        save_manager = create<SaveManager>();
        save_manager->can_save = 0;
        save_data->difficulty = 1;
        for (be_u32& time : save_data->request_times) time = 0;
        // Scores fall from 1000 to 100 in steps of 100 and the kinds take turns, so even ranks are
        // of kind 0 and odd ones of kind 1. A flag of 1 marks a record as sent.
        for (u32 i = 0; i < SaveData::kRanks; ++i)
            entries()[i] = {.name = "SOMEBODY", .score = 1000 - 100 * i, .progress_b = 1, .kind = i % 2, .flags = 1};
        controls = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
    }
    void TearDown() override { ranking_service = {}; }

    SaveData::RankingRecord* entries() { return save_data->rankings[1]; }

    void open() {
        screen = create<WidgetScreen>(controls);
        scene->children.append(screen);
        run_frames(3);
    }
    void take_in(u32 score) {
        OnGuestStack<SaveData::RankingRecord> record{};
        record->score = score, record->kind = 2, record->progress_b = 3;
        // The memory is taken without a constructor, as construct_for_record() builds the screen
        // in place.
        screen = static_cast<WidgetScreen*>(game_new(sizeof(WidgetScreen)));
        screen->construct_for_record(controls, 1, record.get());
        scene->children.append(screen);
        run_frames(3);
    }

    void press(u32 buttons) {
        // Two idle frames come before the button and two after it, so each press is new. A screen
        // that is over gets no more input, since a press may have closed it halfway through a
        // list.
        for (u32 held : {0u, 0u, buttons, 0u, 0u}) {
            if (is_over()) return;
            controls->previous = controls->held;
            controls->held = held;
            run_frame();
        }
    }
    void press_all(std::initializer_list<u32> buttons) {
        for (u32 button : buttons) press(button);
    }

    // The question comes only where scores can be saved.
    void ask_to_go_online() {
        save_manager->can_save = 1;
        press(kRightButton);
        save_manager->can_save = 0;
        press_all({kConfirmButton, kLeftButton, kConfirmButton});
    }

    static u32 nodes_in(const LockedList* list) {
        u32 count = 0;
        for ([[maybe_unused]] TaskNode* node : nodes(*list)) ++count;
        return count;
    }

    // Workers get on only while the main thread waits.
    template<class F> bool wait_for(F&& happened) {
        // Waking the workers only makes them ready; the wait for the retrace is what lets them
        // run. The limit of 300 frames turns a request that isn't answered into a failed check
        // instead of a hang.
        for (u32 frame = 0; frame < 300 && !happened(); ++frame) {
            run_frame();
            workers_wake();
            VIWaitForRetrace();
        }
        return happened();
    }

    WidgetScreen* screen;
    RemoteChannel* controls;
};

}  // namespace

TEST_F(Rankings, ANewRecordGetsItsPlaceAndAName) {
    take_in(800);  // as one that is there already
    // Equal scores rank behind those already there: after 1000, 900 and the old 800 comes rank 3,
    // counted from 0. The rest moves down and the 100 drops out, which leaves 200 at rank 9.
    EXPECT_EQ(screen->rank, 3);
    EXPECT_EQ(entries()[2].score, 800u);
    EXPECT_EQ(entries()[2].kind, 0u);
    EXPECT_EQ(entries()[9].score, 200u);
    press_all({kRightButton, kConfirmButton, kStartButton});
    EXPECT_FALSE(run_to_end(100));
    EXPECT_TRUE(run_to_end(200));
    EXPECT_EQ(std::strlen(entries()[3].name), 1u);

    // This equals the last score, so its place would be rank 10. There is none, and the screen
    // ends at once.
    take_in(200);
    EXPECT_TRUE(is_over());
}

TEST_F(Rankings, AreShownByDifficultyAndShip) {
    open();
    press_all({kDownButton, kDownButton, kLeftButton});
    EXPECT_EQ(screen->kind, 1);
    // Rows are indexed by rank, so with kind 1 chosen the entry of rank 0 stays empty.
    EXPECT_EQ(screen->rows[0], nullptr);
    EXPECT_EQ(screen->rows[3]->get_position().y, 224);
    press_all({kUpButton, kRightButton});
    EXPECT_EQ(screen->difficulty, 2);
    EXPECT_EQ(screen->kind, WidgetScreen::kAllKinds);  // nobody has flown that ship there
    press_all({kDownButton, kDownButton, kConfirmButton});
    EXPECT_TRUE(is_over());
}

TEST_F(Rankings, AreSentAndFetched) {
    ranking_service = {.there = true, .own_rank = 12};
    for (int i = 1; i <= 25; ++i) ranking_service.rows.push_back({.name = "ELSE", .difficulty = 1, .score = i});
    // Only this record counts as not sent yet, so it is the one the service must receive.
    entries()[0].flags = 0;
    open();
    ask_to_go_online();
    ASSERT_TRUE(wait_for([&] { return screen->page_list; }));
    EXPECT_EQ(ranking_service.submitted.at(0).score, 1000);
    EXPECT_EQ(entries()[0].flags, 1u);
    EXPECT_EQ(screen->own_rank, 12u);
    press_all({kLeftButton, kRightButton, kRightButton, kRightButton});
    // At ten to a page, 25 rows end on page 2 with rows 21 to 25; a further Right has nowhere to
    // go.
    EXPECT_EQ(screen->page, 2u);
    EXPECT_EQ(nodes_in(screen->page_list), 1 + 5 + 1u);  // the own record, the last ones, and the way to those before
    press_all({kConfirmButton, kConfirmButton});
    EXPECT_EQ(screen->view, PresetSelectorWidget::kLocal);
    EXPECT_EQ(screen->table->state, kRunning);
}

TEST_F(Rankings, GoOnWithoutTheService) {
    open();
    ask_to_go_online();
    ASSERT_TRUE(wait_for([&] {
        return screen->result == 1 && !screen->messages->empty() && screen->view == PresetSelectorWidget::kOnline;
    }));
    // The confirm is repeated, because the message may not listen yet when the first one comes.
    ASSERT_TRUE(wait_for([&] {
        press(kConfirmButton);
        return screen->view == PresetSelectorWidget::kLocal;
    }));
    EXPECT_FALSE(screen->backdrop);
    press_all({kUpButton, kConfirmButton});
    EXPECT_TRUE(is_over());
}
