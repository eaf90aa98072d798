#include "guest/display/animation_set.h"
#include "guest/input/controller_buttons.h"
#include "guest/platform/home_menu.h"
#include "guest/saves/record_list_panel.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_tasks.h"
#include "guest/scenes/pause_screen.h"
#include "guest/stage_objects/stage_script_target.h"
#include "tests/support/first_scene.h"
#include "tests/support/pilot.h"
#include "tests/support/temporary_folder.h"

#include <optional>
#include <random>

namespace {

constexpr Global<Ptr<const char>> animation_file{0x80399288};

// The sample game as it is.
class WholeGame : public FirstSceneTest {
protected:
    void put_files() override { animation_set = create<AnimationSet>(animation_file.get()); }

    // Workers load the next stage while nothing is played.
    template<class F> bool play_until(F&& happened, u32 most) {
        for (u32 frame = 0; frame < most; ++frame) {
            if (happened()) return true;
            run_frame();
            if (is_playing()) continue;
            workers_wake();
            VIWaitForRetrace();
        }
        return false;
    }

    void press_anything() {
        if (!is_playing() || random() % 8 != 0) return;
        auto* input = static_cast<KpadUser*>(static_cast<TaskNode*>(scene->stage->members->head));
        input->call<KpadUser::vt::channel>(0)->held = u32(random()) & 0x7F;
    }

    // By way of the rankings, when the play has got into them.
    bool return_to_title() {
        return play_until(
            [&, frame = 0]() mutable {
                if (RemoteChannel* controls = scene->controls) {
                    controls->previous = controls->held;
                    controls->held = ++frame % 8 == 0 ? u32(kStartButton) : 0;
                }
                return is_at_title();
            },
            3000);
    }

    bool run(TaskNode* task) {
        auto* list = create<LockedList>(0);
        list->append(task);
        return play_until(
            [&] {
                list->tick();
                return list->empty();
            },
            3000);
    }

    // The last large enemy, when it has stopped the stage.
    StageScriptTarget* heart() {
        if (!is_playing()) return nullptr;
        for (TaskNode* node : nodes(*scene->stage->early_objects)) {
            if (node->vtable != StageScriptTarget::kTable) continue;
            auto* target = static_cast<StageScriptTarget*>(node);
            if (target->phase != StageScriptTarget::kLoading && scene->stage->map->speed == 0) return target;
        }
        return nullptr;
    }
    bool heart_arrives() {
        return play_until([&] { return heart() || scene->stage->stage != kStages; }, 20000) && heart();
    }
    // It takes hits, or would, before it goes up in its white flash.
    bool heart_is_fought() {
        bool open = false, over = false;
        play_until(
            [&] {
                StageScriptTarget* target = heart();
                open |= target && target->phase == StageScriptTarget::kOver;
                over |= target && target->untouchable;
                return over || scene->stage->stage != kStages;
            },
            5000);
        return open && over;
    }
    // Whether anything but the heart itself could hurt a ship, wherever that is.
    bool is_dangerous() {
        auto hurts = [](const HitRecord& hit) {
            return hit.side == kEnemySide && hit.role == kAttack && hit.object->vtable != StageScriptTarget::kTable;
        };
        HitRecord* records = hit_list->records;
        return std::any_of(records, records + hit_list->count, hurts);
    }

    std::minstd_rand random{1};
};

class LastFight : public WholeGame, public testing::WithParamInterface<std::pair<Difficulty, u32>> {};

}  // namespace

TEST_F(WholeGame, LeadsThroughAllStagesIntoTheNextLoop) {
    Pilot pilot(scene);
    ASSERT_TRUE(reach_title());
    choose({kJourney, 0, 1, 0, 0});
    ASSERT_TRUE(play_until([&] { return is_playing(); }, 3000));
    for (u32 stage = 1; stage <= kStages; ++stage) {
        EXPECT_EQ(scene->stage->stage, stage);
        EXPECT_TRUE(stage != kStages || (heart_arrives() && heart_is_fought()));
        ASSERT_TRUE(play_until([&] { return scene->stage->stage != stage; }, 20000)) << "stage " << stage;
        ASSERT_TRUE(play_until([&] { return is_playing(); }, 5000)) << "after stage " << stage;
    }
    EXPECT_EQ(scene->stage->loop, 1u);
}

// Also for who starts at a restart point, and for who comes back there. Who has won it lets go of the keys: from the
// moment on that it can be won, nothing may hurt, even if nobody has shot at its guard.
TEST_P(LastFight, TakesPlace) {
    std::optional<Pilot> pilot(scene);
    ASSERT_TRUE(reach_title());
    auto [difficulty, loop] = GetParam();
    save_data->difficulty = s32(difficulty);
    choose({kJourney, loop, kStages, stage_point_table.get()[kStages - 1].size(), 0});
    ASSERT_TRUE(play_until([&] { return is_playing(); }, 3000));
    ASSERT_TRUE(heart_arrives());
    scene->stage->player_lost = 1;
    ASSERT_TRUE(play_until([&] { return !is_playing(); }, 10));
    pilot.reset();
    game_params->survive_hits = 1;
    EXPECT_TRUE(heart_arrives());
    ASSERT_TRUE(play_until([&] { return heart() && heart()->phase == StageScriptTarget::kOver; }, 5000));
    game_params->survive_hits = 0;
    auto is_hurt = [&] { return is_dangerous() || scene->stage->player_lost; };
    bool is_over = false;
    EXPECT_TRUE(play_until(
        [&] {
            is_over |= heart() && heart()->untouchable;
            return is_hurt() || scene->stage->stage != kStages;
        },
        3000));
    EXPECT_FALSE(is_hurt());
    EXPECT_TRUE(is_over);
}
INSTANTIATE_TEST_SUITE_P(WholeGame, LastFight,
                         testing::Values(std::pair(kEasiestGame, 0), std::pair(kEasyGame, 0), std::pair(kNormalGame, 0),
                                         std::pair(kNormalGame, 1), std::pair(kHardGame, 0),
                                         std::pair(kHardestGame, 40)));

// A restart point counts when it scrolls in. For who comes back so near to the next one that this lies in the field
// already, that one never does.
TEST_F(WholeGame, NoRestartPointHidesTheNext) {
    constexpr s32 kShipX = 96, kFieldEnd = 720;
    ASSERT_TRUE(reach_title());
    for (u32 stage : times(kStages)) {
        const GuestVector<StagePoint>& points = stage_point_table.get()[stage];
        ASSERT_FALSE(points.empty());
        for (u32 i = 1; i < points.size(); ++i)
            EXPECT_GT(points[i].x, points[i - 1].x - kShipX + kFieldEnd) << "stage " << stage + 1;
    }
}

// Saved, loaded after a new start, and watched.
TEST_F(WholeGame, ARecordedPlayEndsTheSameAgain) {
    auto play_to_end = [&](const PlaySetup& setup) {
        choose(setup);
        u32 frames = 0, score = 0;
        EXPECT_TRUE(play_until(
            [&] {
                if (setup.kind != kReplay) press_anything();
                if (!is_playing() || shown<PauseScreen>())
                    return frames > 0 && (scene->play->empty() || shown<PauseScreen>());
                ++frames, score = scene->stage->score;
                return false;
            },
            20000));
        return std::pair(frames, score);
    };
    ASSERT_TRUE(reach_title());
    auto [frames, score] = play_to_end({kRankedPlay, 0, 1, 0, 0});
    EXPECT_GT(score, 0u);
    ASSERT_TRUE(return_to_title());

    TemporaryFolder folder;
    std::filesystem::copy(sample_game() + "/tmd.bin", folder.path);
    game_folder = folder.path;
    save_manager->can_save = 1;
    ASSERT_TRUE(run(save_manager->create_watch_task()));
    PlayRecord record{.recording = scene->recording, .score = score, .stage = 1};
    play_is_unsaved = true;
    auto* controls = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
    auto* list = create<RecordListPanel>(RecordListPanel::kSaves, controls, nullptr, 4, &record, 0u);
    ASSERT_TRUE(play_until(
        [&, frame = 0u]() mutable {
            constexpr u32 kFramesApart = 8, kButtons[] = {kConfirmButton, kLeftButton, kConfirmButton};  // yes
            u32 press = frame / kFramesApart;
            controls->previous = controls->held;
            controls->held = frame++ % kFramesApart == 4 && press < std::size(kButtons) ? kButtons[press] : 0;
            list->tick();
            return press > std::size(kButtons) && list->step == RecordListPanel::kBrowse;
        },
        3000));
    EXPECT_FALSE(play_is_unsaved);
    record_table = create<RecordTable>();  // the program has ended before the player left the list
    ASSERT_TRUE(run(save_manager->create_watch_task()));
    game_folder = sample_game();
    save_manager->can_save = 0;

    ASSERT_TRUE(reach_title());
    EXPECT_EQ(play_to_end({kReplay, 0, 1, 0, 4}), std::pair(frames, score));
}
