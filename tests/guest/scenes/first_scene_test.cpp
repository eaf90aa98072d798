/*
 * Drives the game's scenes with faked controls and checks where each way leads: stories before a
 * play, the pause, a full recording, saved plays and quitting. Input is written into the held and
 * previous states of a controller, and frames are run so that the scene takes it in. Tests get to
 * their starting point with play() or reach_title(), then read the state of the scene and its
 * stage directly. Changes of scene take several frames, so the tests wait for a condition rather
 * than look at once.
 */
#include "guest/scenes/first_scene.h"

#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/input/controller_buttons.h"
#include "guest/menus/title_screen.h"
#include "guest/platform/home_menu.h"
#include "guest/platform/vi.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/save_manager.h"
#include "guest/scenes/pause_screen.h"
#include "guest/stage_play/stage_points.h"
#include "guest/stage_runtime/script_layer.h"
#include "tests/support/first_scene.h"

#include <cstdlib>

namespace {

constexpr PlaySetup kFirstStage{kJourney, 0, 1, 0, 0};

class Scenes : public FirstSceneTest {
protected:
    // One press takes three frames: first only the held state has the button, so it is new, then
    // the previous state has it too, so it is merely kept down, then both are clear. Without the
    // last frame a second press of the same button would not look new.
    void press(RemoteChannel* controls, u32 button) {
        controls->held = button;
        run_frame();
        controls->previous = button;
        run_frame();
        controls->held = controls->previous = 0;
        run_frame();
    }
    // The screen takes its controls along.
    void close_with(RemoteChannel* controls, u32 button) {
        // Writes to the controls once and then leaves them alone, because they are gone as soon as
        // the screen has closed.
        controls->held = button;
        run_frames(3);
    }
    // The first confirm opens a question that stands on no, so Left has to move to yes before the
    // second confirm.
    void confirm_quitting() {
        RemoteChannel* controls = shown<PauseScreen>()->controls;
        press(controls, kConfirmButton);
        press(controls, kLeftButton);
        press(controls, kConfirmButton);
    }

    // A recorded play, as a slot keeps it.
    std::string saved(const SavedPlay& head, u32 scores = 0, const std::string& buttons = std::string(300, '\x08')) {
        // The layout is the head, four bytes for each score, then the buttons. By default 300
        // bytes of buttons follow, just as many as the length in sound_head() announces.
        std::string play(reinterpret_cast<const char*>(&head), sizeof head);
        return play + std::string(4 * scores, '\0') + buttons;
    }
    static SavedPlay sound_head() {
        return {.head_size = 96, .version = 0x20000, .ship_kind = 3, .difficulty = 1, .stage = 1, .length = 300};
    }
};

}  // namespace

TEST_F(Scenes, LeadToTheTitleAlsoWhenFilesAreMissing) {
    put_map("2#a.map", {{1, 40, 50, {0, 3, u16(-2)}}, {4, 60, 50, {}}, {1, 80, 20, {0, 5, 6}}});
    files.put("2#stage3.txt", "");
    ASSERT_TRUE(reach_title());
    ASSERT_EQ(stage_point_table->size(), kStages);
    for (u32 stage = 0; stage < kStages; ++stage) EXPECT_EQ(stage_point_table.get()[stage].size(), stage == 2 ? 0 : 2);
    StagePoint point = stage_point_table.get()[0][0];
    // The map holds three records, but a stage gets two points, as many as there are records that
    // begin with 1. The first point pairs the -2 of the first record with x 80, twice that
    // record's 40. The -2 went in as an unsigned 16-bit value and has to come out signed.
    EXPECT_EQ(point.x, 80);
    EXPECT_EQ(point.view[1], -2);
}

TEST_F(Scenes, APlayEndsAtTheTitle) {
    for (PlayKind kind : {kJourney, kRankedPlay}) {
        ASSERT_TRUE(play({kind, 0, 1, 0, 0}));
        EXPECT_EQ(scene->stage->start_lives, 3u);
        run_frames(10);
        EXPECT_TRUE(play_is_unsaved);
        scene->stage->give_up();
        ASSERT_TRUE(reach_title()) << kind;
        EXPECT_TRUE(scene->play->empty());
        EXPECT_FALSE(play_is_unsaved);
    }
}

TEST_F(Scenes, AStoryBeginsInTheDark) {
    Bytes script = assemble_script("start:\n rect 0 5 0 0 640 480\n wait 60\n end\n");
    for (const char* path : {"2#story.script", "2#departure.script"})
        files.put(path, {reinterpret_cast<const char*>(script.data()), script.size()});
    ASSERT_TRUE(reach_title());
    choose(kFirstStage);
    u32 stories = 0;
    TaskNode* last = nullptr;
    ASSERT_TRUE(run_until([&] {
        TaskNode* story = scene->actions.head;
        // A story stays at the head of the actions for many frames, so it is counted only when the
        // node differs from the last one, and thus looked at in the first frame it draws.
        if (story != last && draw_buffer_single->count > 1) {  // more than the black ground
            last = story;
            ++stories;
            EXPECT_EQ(current_draw_buffer_small->count, 1u);
            // The check above has failed by then; leaving here keeps the next line from reading an
            // entry of an empty buffer.
            if (current_draw_buffer_small->count == 0) return true;
            be_u32* cover = current_draw_buffer_small->index[0].record;
            EXPECT_GT(reinterpret_cast<FillRect*>(cover + 1)->colour.alpha, 220) << "story " << stories;
        }
        return !scene->play->empty();
    }));
    EXPECT_EQ(stories, 2u);
}

TEST_F(Scenes, APausedPlayStandsStillUntilItGoesOnOrEnds) {
    ASSERT_TRUE(play(kFirstStage));
    press(scene->controls, kStartButton);
    ASSERT_TRUE(shown<PauseScreen>());
    u32 frames = scene->stage->frames[0];
    run_frames(20);
    EXPECT_EQ(scene->stage->frames[0], frames);
    close_with(shown<PauseScreen>()->controls, kStartButton);
    EXPECT_FALSE(shown<PauseScreen>());
    EXPECT_GT(scene->stage->frames[0], frames);

    press(scene->controls, kStartButton);
    ASSERT_TRUE(shown<PauseScreen>());
    RemoteChannel* controls = shown<PauseScreen>()->controls;
    press(controls, kConfirmButton);
    press(controls, kConfirmButton);  // no, after all
    ASSERT_TRUE(shown<PauseScreen>());
    confirm_quitting();
    ASSERT_TRUE(reach_title());
    EXPECT_TRUE(scene->play->empty());
    EXPECT_EQ(frame_timer->is_disabled(), 1);
}

TEST_F(Scenes, APlayThatIsLeftBetweenTwoLoopsHasAllItsScores) {
    ASSERT_TRUE(play({kRankedPlay, 0, 1, 0, 0}));
    scene->stage->score = 500;
    // A stage number equal to the count of stages lies behind the last one, which sends the play
    // into its next loop. Loops count from 0, so loop 1 is the second and the history holds one
    // score, that of loop 0.
    scene->stage->stage = kStages;
    ASSERT_TRUE(run_until([&] { return scene->stage->loop == 1; }));
    press(scene->controls, kStartButton);
    ASSERT_TRUE(shown<PauseScreen>());
    confirm_quitting();
    ASSERT_TRUE(run_until([&] { return scene->play->empty(); }));
    EXPECT_EQ(scene->result.loop, 1u);
    ASSERT_EQ(scene->result.score_history.size(), 1u);
    EXPECT_EQ(scene->result.score_history[0], 500u);
}

TEST_F(Scenes, AFullRecordingIsToldOnce) {
    ASSERT_TRUE(play({kRankedPlay, 0, 1, 0, 0}));
    scene->recording->full = 1;
    run_frames(70);  // the question listens after a while
    EXPECT_EQ(scene->stage->state, kPaused);
    press(scene->controls, kConfirmButton);
    run_frames(3);
    EXPECT_TRUE(is_playing()) << "the player goes on";
    EXPECT_EQ(scene->stage->state, kRunning);
    run_frames(70);
    EXPECT_EQ(scene->stage->state, kRunning);

    // The scene remembers that it has told about the full recording. Clearing that mark brings the
    // question back, this time to be answered with yes.
    scene->full_noticed = 0;
    run_frames(70);
    press(scene->controls, kLeftButton);
    press(scene->controls, kConfirmButton);
    ASSERT_TRUE(reach_title());
    EXPECT_EQ(scene->result.ended, 1u);
}

TEST_F(Scenes, SavedPlaysAreShownToTheirEnd) {
    std::string record = saved(sound_head());
    record_table->store(4, record.data(), u32(record.size()));
    ASSERT_TRUE(play({kReplay, 0, 1, 0, 4}));
    EXPECT_EQ(scene->stage->difficulty, 1u);
    // No number in the setup is 3, so the ship can only come from the saved head.
    EXPECT_EQ(game_params->ship_kind, 3);
    f32 y = scene->stage->player()->position.y;
    // Nobody presses a button here: the pause screen comes up by itself when the recorded buttons
    // run out.
    ASSERT_TRUE(run_until([&] { return shown<PauseScreen>() != nullptr; }));
    EXPECT_LT(scene->stage->player()->position.y, y);
    press(shown<PauseScreen>()->controls, kStartButton);
    ASSERT_TRUE(shown<PauseScreen>()) << "there is nothing to go on with";
    confirm_quitting();
    EXPECT_TRUE(reach_title());
}

TEST_F(Scenes, DamagedPlaysLeadBackToTheTitle) {
    auto damaged = [](auto damage) {
        SavedPlay head = sound_head();
        damage(head);
        return head;
    };
    // Each head is sound but for one field, so only that field can be the reason for the refusal.
    // Some values lie just past a limit, such as a length of 301 for 300 bytes of buttons. Others
    // are so large that 32-bit sums wrap: 0x40000001 times the four bytes of a score gives 4.
    const SavedPlay heads[] = {
        damaged([](SavedPlay& head) { head.head_size = 95; }),
        damaged([](SavedPlay& head) { head.ship_kind = 5; }),
        damaged([](SavedPlay& head) { head.difficulty = 0x80000000; }),
        damaged([](SavedPlay& head) { head.stage = 0; }),
        damaged([](SavedPlay& head) { head.loop = 0x40000001; }),
        damaged([](SavedPlay& head) { head.length = 301; }),
        damaged([](SavedPlay& head) { head.length = 0xFFFFFFFF; }),
        damaged([](SavedPlay& head) { head.packed = 1; }),
        damaged([](SavedPlay& head) { head.version = SavedPlay::kFirstVersion; }),  // has no length there
    };
    ASSERT_TRUE(reach_title());
    for (const SavedPlay& head : heads) {
        std::string record = saved(head);
        record_table->store(0, record.data(), u32(record.size()));
        choose({kReplay, 0, 1, 0, 0});
        ASSERT_TRUE(reach_title()) << &head - heads;
        EXPECT_TRUE(scene->play->empty());
    }
    // Only slot 0 was filled above, so none of these holds a play, and -1 would even index in
    // front of the table.
    for (s32 slot : {1, -1, 10}) {
        choose({kReplay, 0, 1, 0, slot});
        ASSERT_TRUE(reach_title());
        EXPECT_TRUE(scene->play->empty());
    }
}

// Each stage that was cleared pays for one.
TEST_F(Scenes, ThePauseHasASecret) {
    ASSERT_TRUE(play(kFirstStage));
    press(scene->controls, kStartButton);
    RemoteChannel* controls = shown<PauseScreen>()->controls;
    PlayerObject* player = scene->stage->player();
    ASSERT_FALSE(player->option_chain);
    auto enter = [&](std::initializer_list<u32> buttons) {
        for (u32 button : buttons) press(controls, button);
    };
    // The last four buttons are the very ones that work below, yet nothing may happen: a wrong
    // button, here the third Right, makes the entry start over, and the rest isn't matched against
    // a sliding window.
    enter({kRightButton, kRightButton, kRightButton, kLeftButton, kCancelButton});
    EXPECT_FALSE(player->option_chain);
    enter({kRightButton, kRightButton, kLeftButton, kCancelButton});
    EXPECT_TRUE(player->option_chain);
    // The first secret used up the last cleared stage, so the second one finds nothing to pay with
    // and the drops stay as they are.
    EXPECT_EQ(scene->stage->cleared_stages, 0u);
    enter({kLeftButton, kLeftButton, kRightButton, kCancelButton});
    EXPECT_EQ(scene->stage->inverted_drops, 0u);
}
