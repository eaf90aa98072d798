/*
 * Runs whole plays, from the start through stage changes, lost lives and continues to the result
 * that is handed back. The tests push the stage into a situation by setting its fields, then run
 * frames until a condition holds. What they check is spread over the stage, the save data with the
 * progress reached, and the result, which is filled in when the play ends. Some tests supply their
 * own map, stage definition or checkpoint table first, since the play loads these as it goes.
 */
#include "guest/stage_play/play_stage.h"

#include "guest/display/rect_object.h"
#include "guest/input/controller_buttons.h"
#include "guest/kernel/delegate.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/continue_prompt.h"
#include "guest/stage_play/stage_points.h"
#include "guest/stage_play/stage_wait_object.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "sample/stages/placed_types.h"
#include "tests/support/play.h"

#include <random>

namespace {

// A journey in loop 0, from the start of stage 1; the fourth value is the checkpoint.
constexpr PlaySetup kFirstStage{kJourney, 0, 1, 0, 0};

class Plays : public PlayTest {
protected:
    using Progress = std::array<u32, 3>;
    Progress progress() { return {save_data->reached_loop, save_data->reached_stage, save_data->reached_checkpoint}; }

    bool is_playing() { return !is_over() && !stage->cant_pause; }
    bool play_on() {
        return run_until([&] { return is_playing(); });
    }

    void lose_life() {
        stage->player_lost = 1;
        run_frames(2);
    }

    // Nodes carry their guest class only in the table pointer, so that is compared before the
    // cast. Null if no prompt is among the actions.
    ContinuePrompt* prompt() {
        for (TaskNode* node : nodes(stage->actions))
            if (node->vtable == ContinuePrompt::kTable) return static_cast<ContinuePrompt*>(node);
        return nullptr;
    }
};

}  // namespace

TEST_F(Plays, GoFromStageToStageAndIntoTheNextLoop) {
    start_in_play(kFirstStage);
    for (u32 number = 2; number <= kStages; ++number) {
        // This object would outlast the stage by far, so an empty early list afterwards shows that
        // the change itself cleared it.
        stage->add_object(wait(100000), PlayStage::kEarly);
        ASSERT_TRUE(run_until([&] { return stage->stage == number; })) << number;
        EXPECT_EQ(progress(), (Progress{0, number, 0}));
        ASSERT_TRUE(run_until([&] { return stage->stage_changes->empty(); }));
        EXPECT_TRUE(stage->early_objects->empty());
        EXPECT_LT(stage->map->scroll.x, 0) << "the next map begins at its start";
        EXPECT_EQ(stage->map->layers[0]->get_colour(), 0xFFFFFFFF);
        EXPECT_TRUE(is_playing()) << "the player flies on all the time";
    }
    // The score of a finished loop has to turn up in the history when the next loop begins.
    stage->score = 1234;
    ASSERT_TRUE(run_until([&] { return stage->loop == 1; }));
    EXPECT_EQ(progress(), (Progress{1, 1, 0}));
    ASSERT_TRUE(play_on());
    EXPECT_EQ(stage->stage, 1u);
    EXPECT_EQ(stage->map_variant, 1u);
    EXPECT_EQ(stage->lives, 3u);
    ASSERT_EQ(stage->score_history.size(), 1u);
    EXPECT_EQ(stage->score_history[0], 1234u);
}

TEST_F(Plays, AnExitLeadsThroughAnExtraStage) {
    start_in_play(kFirstStage);
    stage->end_requested = 1;
    run_frame();
    EXPECT_EQ(stage->enemy_spawner->suppressed, 1);
    ASSERT_TRUE(run_until([&] { return stage->stage == 6; }));
    // The extra stage is not saved as progress: while stage 6 is being played, the save data
    // already names stage 2.
    EXPECT_EQ(progress(), (Progress{0, 2, 0}));
    ASSERT_TRUE(play_on());
    EXPECT_EQ(stage->enemy_spawner->suppressed, 0);
    ASSERT_TRUE(run_until([&] { return stage->stage == 2; })) << "and then goes on";
}

TEST_F(Plays, ALostLifeGoesBackToTheRestartPoint) {
    start_in_play(kFirstStage);
    stage->set_restart_point({-100, 300}, 0, 40);
    run_frames(100);
    stage->add_object(wait(100000), PlayStage::kEarly);
    stage->gauge_row->select(2);
    lose_life();
    EXPECT_EQ(stage->members->state, kPaused);
    ASSERT_TRUE(play_on());
    EXPECT_EQ(stage->lives, 2u);
    EXPECT_TRUE(stage->early_objects->empty());
    EXPECT_EQ(stage->gauge_row->selection(), 1u) << "something was selected";
    // The bottom row is part of the view, so row 40 ends at 41 * 16 = 656.
    EXPECT_EQ(stage->view_bottom, 41 * 16);
    EXPECT_NEAR(stage->current_player->position.y, 300, 10);
    // The restart point is a place in the map, while the player's position is on the screen. The
    // scroll is the difference between the two.
    EXPECT_NEAR(stage->map->scroll.x, -100 - stage->current_player->position.x, 3);
    EXPECT_NEAR(stage->map->scroll.y, 60, 3);
}

// The map is loaded again while its layers fade: by the change, or by a script that has time.
TEST_F(Plays, ALifeCanBeLostOnTheWayToTheNextStage) {
    for (u32 frame : {1u, 30u, 62u, 90u}) {
        start_in_play(kFirstStage);
        ASSERT_TRUE(run_until([&] { return stage->stage == 2; }));
        run_frames(frame);
        // A fade of 10000 frames is certainly still running when the life is lost, so the layer
        // regains its full colour only if the fade is dropped.
        stage->fade_map_layer(0, 100, 10000);
        lose_life();
        ASSERT_TRUE(play_on());
        EXPECT_EQ(stage->stage, 2u);
        ASSERT_TRUE(run_until([&] { return stage->stage_changes->empty(); }));
        EXPECT_EQ(stage->map->layers[0]->get_colour(), 0xFFFFFFFF) << frame;
        scene->children.clear();
    }
}

TEST_F(Plays, ContinueAsOftenAsTheScoreTells) {
    start_in_play(kFirstStage, 2, 1);
    stage->score = 99'999'990;
    lose_life();
    ASSERT_TRUE(run_until([&] { return stage->actions.head->vtable == ContinuePrompt::kTable; }));
    // Holding the confirm button takes 60 frames off the countdown, besides the one that passes:
    // 598 - 61 = 537.
    EXPECT_EQ(prompt()->frames_left, 598u);
    prompt()->buttons->held = kConfirmButton;
    run_frame();
    EXPECT_EQ(prompt()->frames_left, 537u);
    prompt()->buttons->held = kStartButton;
    ASSERT_TRUE(play_on());
    // The score starts again, with the continue counted in its last digit.
    EXPECT_EQ(stage->score, 1u);
    EXPECT_EQ(stage->lives, 1u);

    stage->score_history.push_back(5);
    lose_life();
    ASSERT_TRUE(run_to_end());
    EXPECT_EQ(result->ended, 1u);
    EXPECT_EQ(result->score, 0u);
    EXPECT_TRUE(result->score_history.empty());
}

TEST_F(Plays, GiveLivesForPoints) {
    start_in_play(kFirstStage);
    stage->lives = 1;
    using Gain = std::pair<u32, u32>;
    // The first extra life comes at 20,000 points and another every 50,000 after that: 70,000
    // gives the third, and 170,000 passes two marks at once and gives the fifth. The last gains
    // run into both limits, 255 lives and a score of 99,999,990.
    for (auto [points, lives] : {Gain{19'990, 1}, {10, 2}, {50'000, 3}, {100'000, 5}, {99'990'000, 255}, {10, 255}}) {
        stage->add_score(0, points);
        EXPECT_EQ(stage->lives, lives) << stage->score;
    }
    EXPECT_EQ(stage->score, 99'999'990u);
}

TEST_F(Plays, GetHarderWithLoopsAndWeapons) {
    start_in_play(kFirstStage);
    EXPECT_EQ(stage->rank_level(), 0);
    stage->player()->set_shots(ShotKind::kLargeBall);
    EXPECT_EQ(stage->rank_level(), 4);
    stage->player()->set_missiles(MissileKind::kBurstingMissile + 1);
    EXPECT_EQ(stage->rank_level(), 6);
    // Three loops add 20 to the level. The ten rank points after that lift it from 26 to 32, not
    // to 36.
    stage->loop = 3;
    EXPECT_EQ(stage->rank_level(), 26);
    stage->add_rank_points(10);
    EXPECT_EQ(stage->rank_level(), 32);
}

TEST_F(Plays, EndWithTheirResultWhenTheyAreRanked) {
    // Unlike a journey, a ranked play keeps its score and history in the result and leaves the
    // saved progress untouched.
    start_in_play({kRankedPlay, 0, 1, 0, 0}, 2, 1);
    stage->score = 500;
    stage->score_history.push_back(5);
    lose_life();
    run_frames(200);
    EXPECT_FALSE(sound_interface->music_stopped) << "it goes with the notice";
    ASSERT_TRUE(run_to_end());
    EXPECT_TRUE(sound_interface->music_stopped);
    EXPECT_EQ(result->score, 500u);
    EXPECT_EQ(result->stage, 1u);
    EXPECT_EQ(result->score_history.size(), 1u);
    EXPECT_EQ(progress(), Progress{});
}

TEST_F(Plays, ACaptionCanBeReadBeforeEachLife) {
    // Readable means that the wait is the first action, something is in the small draw buffer, and
    // the fader's cover is fully transparent. An empty action list counts as not readable.
    auto is_readable = [&] {
        TaskNode* first = stage->actions.head;
        return first && first->vtable == StageWaitObject::kTable && current_draw_buffer_small->count > 0 &&
               screen_fader->cover->get_colour().alpha == 0;
    };
    start(kFirstStage);
    for (u32 lives : {3u, 2u}) {
        u32 frames = 0;
        ASSERT_TRUE(run_until([&] {
            // Counted inside the condition, because the caption is over by the time the wait
            // returns.
            frames += is_readable();
            return is_playing();
        }));
        EXPECT_EQ(stage->lives, lives);
        EXPECT_GT(frames, 60u);
        lose_life();
    }
}

// What a player did, pressing buttons without plan, in a stage full of enemies.
TEST_F(Plays, ARecordingTakesTheSameCourse) {
    constexpr u32 kTypes[] = {kLine, kTwoWaves, kSineHomer, kRow, kLoops, kSeeker, kWaveShooter};
    std::vector<MapFile::Placed> enemies;
    // The types take turns, and the heights are scattered between 50 and 229, since the product is
    // taken modulo 180 before 50 is added.
    for (u32 i = 0; i < 60; ++i) enemies.push_back({kTypes[i % 7], 4 * i, 50 + i * 37 % 180, {0, 4, 20}});
    put_map("2#a.map", enemies);
    put_stage("stage1", 60);

    // Returns one digest for each frame in which the player is in control. Comparing two such
    // lists shows the first frame where two plays part, not just a different end.
    auto play = [&](PlayKind kind, const std::function<void()>& press) {
        start({kind, 0, 1, 0, 0}, 2, 9);
        std::vector<u32> course;
        for (u32 frame = 0; frame < 20000 && !is_over(); ++frame) {
            press();
            run_frame();
            if (!is_playing()) continue;
            Course state;
            state.add_frame(stage);
            course.push_back(state.digest);
        }
        EXPECT_TRUE(is_over());
        return course;
    };

    std::minstd_rand random(1);
    std::vector<u32> course = play(kRankedPlay, [&] {
        // New buttons are chosen every eighth frame and stay held in between. The generator has a
        // fixed seed, so each run of the test presses the same ones.
        if (!is_playing() || stage->frames[0] % 8 != 0) return;
        auto* input = static_cast<KpadUser*>(static_cast<TaskNode*>(stage->members->head));
        input->call<KpadUser::vt::channel>(0)->held = random() & 0x7F;
    });
    u32 score = result->score;
    // A play that ended at once would match its replay too, so it must have scored and lasted a
    // while.
    EXPECT_GT(score, 0u);
    EXPECT_GT(course.size(), 500u);

    InputRecording* recording = scene->recording;
    // Cuts the recording to what was really written, so that the replay comes to its end where the
    // first play did.
    recording->length = recording->cursor;
    EXPECT_EQ(play(kReplay, [] {}), course);
    EXPECT_EQ(result->score, score);
    EXPECT_EQ(recording->at_end(), 1u);
}

TEST_F(Plays, BeginAtACheckpointThatIsThere) {
    GuestVector<StagePoint> points;
    points.push_back({-400, 200, {0, 29}});
    stage_point_table->clear();
    stage_point_table->push_back(points);
    start_in_play({kJourney, 0, 1, 1, 0});
    EXPECT_EQ(progress(), (Progress{0, 1, 1}));
    EXPECT_EQ(stage->restart_point.x, -400);
    // Only stage 1 has a point, and only one. A second checkpoint there, or a first in stage 2, is
    // not in the table, and both fall back to the start of the stage at -720.
    for (PlaySetup damaged : {PlaySetup{kJourney, 0, 1, 2, 0}, {kJourney, 0, 2, 1, 0}}) {
        scene->children.clear();
        start_in_play(damaged);
        EXPECT_EQ(stage->restart_point.x, -720) << damaged.stage << " " << damaged.checkpoint;
    }
    // The table is shared beyond this fixture, so the test's own point must not stay in it.
    stage_point_table->clear();
}

TEST_F(Plays, EndWithoutProgressWhenAFileIsDamaged) {
    auto ends = [&](const char* what, const std::string& definition) {
        put_text("2#stage2.txt", definition);
        // Set back for each case, or the stage 2 reached by the case before would already satisfy
        // the check.
        save_data->reached_stage = 0;
        start_in_play(kFirstStage);
        EXPECT_TRUE(run_to_end()) << what;
        EXPECT_EQ(progress(), (Progress{0, 2, 0})) << what;
    };
    ends("no map", "end\nx, 10\n");
    ends("a missing map", "map\nmissing.map\nend\nx, 10\n");
    ends("an empty definition", "");
    files.put("2#b.map", "damaged");
    ends("a damaged map", "map\nb.map\n");

    // Stage numbers below and above the valid ones, with an impossible loop, checkpoint and
    // difficulty. The difficulty has to be brought into range and the play has to end in an
    // orderly way.
    for (u32 number : {0u, 7u, 1000u, 0xFFFFFFFFu}) {
        start({kJourney, 0xFFFFFFFF, number, 0xFFFFFFFF, 0}, 0xFFFFFFFF);
        EXPECT_LT(stage->difficulty, kDifficulties);
        EXPECT_TRUE(run_to_end()) << number;
    }
    files.put("2#masks.bmp", "damaged");
    start(kFirstStage);
    EXPECT_TRUE(run_to_end(200));
}

TEST_F(Plays, KeepTheViewWithinItsBounds) {
    start_in_play(kFirstStage);
    struct Case {
        s32 top, bottom, frames;
        s32 view_top, view_bottom;  // when all movement has ended
        f32 y;                      // of an object that was at 100
    };
    // Bounds are given in rows of 16 units with the bottom row included: rows 10 to 59 give a view
    // from 160 to 960. The cases build on each other, as each starts from the view the last one
    // left.
    for (auto [top, bottom, frames, view_top, view_bottom, y] : {Case{0, 39, 0, 0, 640, 100},
                                                                 {0, 29, 20, 0, 464, 100},
                                                                 {0, 0, 20, 0, 0, 100},        // now the map wraps
                                                                 {10, 59, 20, 160, 960, 110},  // and jumps back
                                                                 {0, 29, -1, 0, 480, 90}}) {
        auto* object = create<SimpleObject>(stage, Vec2{0, 100}, Vec2{});
        PositionTrail& trail = stage->player()->trail;
        // The trail is put back to 100 for each case, like the new object, so both must show the
        // same shift.
        trail.construct({0, 100});
        stage->set_view(top, bottom, frames);
        // 30 ticks outlast the longest movement here, which takes 20 frames.
        for (int i = 0; i < 30; ++i) stage->scroll_tweens->tick();
        EXPECT_EQ(stage->view_top, view_top);
        EXPECT_EQ(stage->view_bottom, view_bottom);
        EXPECT_EQ(object->position.y, y);
        EXPECT_EQ(trail.points[15].y, y);
        EXPECT_EQ(stage->map->wraps, top == 0 && bottom == 0);
        object->destroy(1);
    }
}
