/*
 * Works the settings page with button presses and checks the saved values, the widgets and the
 * pages opened from it. SetUp puts the page into the scene beside the paused title; choose walks
 * to a row, and the presses after it act on that row. Work that the page starts stands in
 * page->actions, which the tests inspect, clear or wait to see empty.
 */
#include "guest/display/model_instance_b.h"
#include "guest/menus/adjustment_page.h"
#include "guest/menus/button_assign_page.h"
#include "guest/menus/choice_widget.h"
#include "guest/menus/settings_page.h"
#include "guest/menus/sound_test_widget.h"
#include "guest/saves/save_tasks.h"
#include "tests/support/menu.h"

namespace {

// The order must be that of the page, since the values are compared with page->choice and used as
// indexes into page->rows.
enum Row : s32 {
    kMusicVolume,
    kEffectsVolume,
    kMusicTest,
    kEffectsTest,
    kDifficulty,
    kLives,
    kExtraLives,
    kName,
    kScreen,
    kControllers,
    kDefaults,
    kBack,
};

class GameSettings : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        run_frames(30);
        page = create<SettingsPage>(controls, title);
        title->pause();
        scene->children.append(page);
    }

    // Goes down only; a row further up is reached by passing the end of the page, as from kBack to
    // kDifficulty.
    void choose(Row row) {
        while (page->choice != row) press(kDownButton);
    }

    SettingsPage* page;
};

}  // namespace

TEST_F(GameSettings, AreSavedWhenSomethingIsDifferent) {
    auto leave = [&] {
        choose(kBack);
        press(0);
        controls->previous = 0, controls->held = kConfirmButton;
        // Called directly, without a frame, so that the action just added can be looked at before
        // it runs; clearing it keeps the page open.
        page->handle_input();
        bool saves = page->actions.head->vtable == SaveJobTask::kTable;
        page->actions.clear();
        return saves;
    };
    EXPECT_FALSE(leave());
    choose(kDifficulty);
    press(kRightButton);
    EXPECT_EQ(save_data->difficulty, 3);
    EXPECT_TRUE(leave());
    choose(kDifficulty);
    press(kLeftButton);
    // The difficulty is back at 2, so nothing differs, though it was changed twice.
    EXPECT_FALSE(leave());
}

TEST_F(GameSettings, StayInTheirRanges) {
    struct Step {
        Row row;
        const be_s32* value;
        s32 lowest, highest;
    };
    const SaveData* data = &save_data;
    for (const Step& step : {Step{kDifficulty, &data->difficulty, 0, 4},
                             {kLives, &data->lives_choice, 0, 3},
                             {kExtraLives, &data->extra_life_choice, 0, 3},
                             {kEffectsTest, &page->effect, 0, 88}}) {
        choose(step.row);
        // 100 presses go past the widest range, 0 to 88, in both directions.
        for (u32 i = 0; i < 100; ++i) press(kRightButton);
        EXPECT_EQ(*step.value, step.highest) << "row " << step.row;
        for (u32 i = 0; i < 100; ++i) press(kLeftButton);
        EXPECT_EQ(*step.value, step.lowest) << "row " << step.row;
    }
    auto* difficulty = static_cast<ChoiceWidget*>(static_cast<Widget*>(page->rows[kDifficulty]));
    EXPECT_TRUE(difficulty->left_arrow->is_hidden());
    EXPECT_FALSE(difficulty->right_arrow->is_hidden());

    choose(kDefaults);
    press(kConfirmButton);
    EXPECT_EQ(save_data->difficulty, 2);
    EXPECT_FALSE(difficulty->left_arrow->is_hidden());
}

TEST_F(GameSettings, MusicCanBeHeardOnceItHasBeenMet) {
    save_data->played_music = 1 << 16;
    OnGuestStack<be_s32> number(13);
    auto* row = create<SoundTestWidget>("MUSIC", Vec2i{0, 0}, number.get(), SoundTestWidget::kMusic);
    struct Step {
        u32 buttons;
        s32 number;
    };
    // Only bit 16 is set, so right goes from 14 past 15 to 16 and stays there. Left leads back to
    // 14, which needs no bit.
    for (Step step : {Step{kRightButton, 14},
                      {kRightButton, 16},
                      {kRightButton, 16},
                      {kLeftButton | kRightButton, 16},
                      {kLeftButton, 14}}) {
        row->input(step.buttons);
        EXPECT_EQ(*number, step.number);
    }
    delete_node(row);
}

TEST_F(GameSettings, AButtonFiresOnceOrRapidly) {
    title->pause();
    auto* assigned = save_data->buttons[0];
    auto* buttons = create<ButtonAssignPage>(controls, 0);
    page->actions.append(buttons);
    run_frames(3);
    press_all({kDownButton, kAButton, kDownButton, kDownButton});  // fire also with A
    EXPECT_EQ(assigned[1], k1Button | kAButton);
    // A belongs to one of the two entries at a time: giving it to entry 3 takes it from entry 1,
    // and further down the other way round.
    press(kAButton | kConfirmButton);
    EXPECT_EQ(assigned[3], kAButton);
    EXPECT_EQ(assigned[1], k1Button);
    press_all({kUpButton, kUpButton, kAButton});
    EXPECT_EQ(assigned[3], 0);
    EXPECT_EQ(assigned[1], k1Button | kAButton);

    press_all({kDownButton, kDownButton, kDownButton, k2Button | kConfirmButton});
    EXPECT_EQ(assigned[1], k1Button);
    press_all({kDownButton, k2Button | kConfirmButton});
    run_frame();
    EXPECT_TRUE(page->actions.empty());
}

TEST_F(GameSettings, ThePictureIsDimAgainHoweverSoonItsAdjustmentEnds) {
    run_frames(20);
    title->resume();
    choose(kScreen);
    press(kConfirmButton);
    auto* adjustment = static_cast<AdjustmentPage*>(static_cast<TaskNode*>(page->actions.head));
    // Setting the choice by hand saves the way down the rows, so the adjustment ends with the very
    // next press.
    adjustment->choice = s32(adjustment->rows.size()) - 1;  // back
    press(kConfirmButton);
    run_frames(60);
    EXPECT_TRUE(page->actions.empty());
    EXPECT_EQ(title->background->get_colour(), 0x404040FFu);
    EXPECT_EQ(title->title->get_colour(), 0x404040FFu);
}
