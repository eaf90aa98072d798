/*
 * Plays the mode selection screen frame by frame and checks the choice, the arrows, the
 * demonstration ship and the parameters left for the game. open() puts a new screen into the
 * scene, and frame() runs the retrace hooks, writes the buttons into the channel and then runs the
 * frame. press() builds on frame() to make a fresh press, which the tests use to move and confirm.
 */
#include "guest/play_scene/mode_select_screen.h"

#include "guest/input/controller_buttons.h"
#include "guest/play_scene/choice_list.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/play_scene/scripted_input.h"
#include "guest/play_scene/select_arrow.h"
#include "tests/support/play.h"

namespace {

class ModeSelect : public PlayTest {
protected:
    void open(u32 unlocked = 3) {
        save_data->unlocked = unlocked;
        screen = create<ModeSelectScreen>();
        scene->children.append(screen);
        frame();
    }

    void frame(u32 buttons = 0) {
        run_hooks(scheduler->retrace_hooks);  // the demonstration goes on
        // The buttons of the last frame become the previous ones, so a button is new only in the
        // first frame that holds it.
        screen->channel->previous = held;
        screen->channel->held = held = buttons;
        run_frame();
    }
    void press(u32 buttons) {
        frame();
        frame(buttons);
    }

    ModeSelectScreen* screen;

private:
    u32 held = 0;
};

}  // namespace

TEST_F(ModeSelect, TheGameOffersMoreChoicesInTime) {
    const u32 choices[] = {3, 4, 5, 5};
    for (u32 unlocked = 0; unlocked < 4; ++unlocked) {
        open(unlocked);
        // Six presses are more than the longest list needs, so they also show that the choice
        // stops at the end: with 3 choices it stays at 2 and does not wrap to 0.
        for (u32 i = 0; i < 6; ++i) press(kDownButton);
        EXPECT_EQ(screen->choice, choices[unlocked] - 1);
        EXPECT_TRUE(screen->arrows[1]->is_hidden());
        EXPECT_FALSE(screen->arrows[0]->is_hidden());
        scene->children.clear();
    }
}

TEST_F(ModeSelect, EachChoiceIsShownInPlay) {
    open();
    GaugeRow* gauge = screen->stage->gauge_row;
    u32 first_missile = gauge->items[1];
    f32 rest = screen->arrows[1]->get_position().y;
    // Down together with confirm chooses nothing, and letting go of confirm afterwards does not
    // make the held down button a new press.
    press(kDownButton | kConfirmButton);
    frame(kDownButton | kConfirmButton);
    frame(kDownButton);  // held since before
    EXPECT_EQ(screen->choice, 0);

    press(kDownButton);
    EXPECT_EQ(screen->choice, 1);
    EXPECT_EQ(screen->list->choice, 1);
    EXPECT_EQ(gauge->items.size(), 6);
    EXPECT_NE(gauge->items[1], first_missile);
    EXPECT_EQ(screen->stage->player()->ship_kind, 1);
    frame();
    EXPECT_GT(screen->arrows[1]->get_position().y, rest);
    for (u32 i = 0; i < 20; ++i) frame();
    EXPECT_EQ(screen->arrows[1]->get_position().y, rest);

    // Left alone, the ship collects items and uses them.
    u32 missile = screen->stage->player()->missile_list->type;
    for (u32 i = 0; i < 150; ++i) frame();
    EXPECT_NE(screen->stage->player()->missile_list->type, missile);
    press(kUpButton);
    EXPECT_EQ(screen->stage->player()->missile_list->type, missile);
    EXPECT_EQ(gauge->items[1], first_missile);
}

TEST_F(ModeSelect, WhatIsConfirmedIsPlayedNext) {
    open();
    press(kDownButton);
    u32 spread = screen->stage->gauge_row->items[2];
    // A marker that differs from the chosen ship 1, to show that confirming does not write the
    // parameters before the screen ends.
    game_params->ship_kind = 4;
    press(kConfirmButton);
    for (u32 i = 0; i < 30; ++i) frame(i % 2 ? u32(kDownButton) : 0);  // is too late
    EXPECT_EQ(game_params->ship_kind, 4);
    u32 frames = 0;
    while (!is_over() && ++frames < 200) run_frame();
    EXPECT_LT(frames, 100);
    EXPECT_EQ(game_params->ship_kind, 1);
    EXPECT_EQ(u32(game_params->gauge_items[2]), spread);
    EXPECT_EQ(game_params->gauge_items[6], 0);
}
