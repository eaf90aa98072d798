#pragma once

#include "guest/data/file_manager.h"
#include "guest/data/record_table.h"
#include "guest/kernel/worker.h"
#include "guest/menus/title_screen.h"
#include "guest/platform/vi.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/save_manager.h"
#include "guest/stage_play/stage_points.h"
#include "runtime/core/game_folder.h"
#include "tests/support/play.h"
#include "tests/support/sample_game.h"

#include <cstdlib>

// The game's first scene, with the sample game's files behind those that a test puts.
class FirstSceneTest : public PlayTest {
protected:
    static void SetUpTestSuite() {
        setenv("VI_HZ", "1000", 1);
        PlayTest::SetUpTestSuite();
    }
    void SetUp() override {
        game_folder = sample_game();
        file_system_static_init();
        PlayTest::SetUp();
        *at<u8>(0x80398B3F) = 0;  // the saved data is there
        record_table = create<RecordTable>();
        save_manager = create<SaveManager>();
        save_manager->can_save = 0;
        stage_point_table->clear();
        scene = create<FirstScene>();
    }

    template<class T> T* shown() {
        TaskNode* first = scene->actions.head;
        return first && first->vtable == T::kTable ? static_cast<T*>(first) : nullptr;
    }

    bool is_at_title() { return !scene->actions.empty() && scene->state_function == *at<Member>(0x802425A4); }
    bool reach_title() {
        for (u32 frame = 0; frame < 2000 && !is_at_title(); ++frame) {
            run_frame();
            workers_wake();
            VIWaitForRetrace();
        }
        return is_at_title();
    }

    // As the title screen does. The ship is chosen at once.
    void choose(const PlaySetup& setup) {
        scene->setup = setup;
        static_cast<TaskNode*>(scene->actions.head)->finish();
        run_frames(2);
        if (auto* choice = shown<ModeSelectScreen>()) choice->finish();
    }
    bool is_playing() { return !scene->play->empty() && !scene->stage->cant_pause; }
    bool play(const PlaySetup& setup) {
        if (!reach_title()) return false;
        choose(setup);
        return run_until([&] { return is_playing(); });
    }
};
