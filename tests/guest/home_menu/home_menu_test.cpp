/*
 * A HomeMenu is opened and closed with the host's Escape key, and what it does to the music, the
 * effects and the frame timer is checked. The video, file, sound and input objects are built once
 * for the whole suite and shared by the tests, so a test that changes them has to put them back.
 * frame() runs the scheduler's hooks, which read the controllers, and then ticks the menu. The
 * last test calls the pointer's movement function directly, without a menu.
 */
#include "guest/home_menu/home_menu.h"

#include "guest/app/video_system.h"
#include "guest/data/file_manager.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/heap.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"
#include "guest/sound/sound_manager.h"
#include "runtime/core/game_folder.h"
#include "tests/support/canvas.h"
#include "tests/support/fresh_input.h"
#include "tests/support/host_keys.h"
#include "tests/support/sample_game.h"
#include "tests/support/temporary_folder.h"

namespace {

class OpenMenu : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        create<VideoSystem>();
        frame_timer = create<FrameTimer>();
        // The folder has to be known before the file system starts, and the files have to be there
        // before the sound data is loaded.
        game_folder = sample_game();
        file_system_static_init();
        sound_interface = static_cast<SoundInterface*>(game_new(sizeof(SoundInterface)));
        sound_interface->TaskNode::construct(SoundInterface::kTable);
        sound_interface->manager = create<SoundManager>();
        sound_load_data(sound_interface);
        start_input_anew();
        input = create<ControllerInput>();
        menu = create<HomeMenu>(input);
    }
    static void TearDownTestSuite() {
        // The menu goes before the input that it was given.
        delete_node(menu);
        delete_node(input);
        delete_node(sound_interface);
        file_manager->destroy(-1);
    }

    static void frame() {
        run_hooks(scheduler->post_update_hooks);
        run_hooks(scheduler->retrace_hooks);
        menu->tick();
    }
    static void tap_home() {
        // The key is down for 20 frames and up for another 20, so the menu has 40 frames in which
        // to notice it and finish closing.
        for (bool down : {true, false}) {
            key(SDL_SCANCODE_ESCAPE, down);
            for (u32 i = 0; i < 20; ++i) frame();
        }
    }

    static inline ControllerInput* input;
    static inline HomeMenu* menu;
};

}  // namespace

// What rested before the menu opened still rests after it.
TEST_F(OpenMenu, MusicEffectsAndPaceRestUntilItCloses) {
    SoundManager* sound = sound_interface->manager;
    save_data->effects_volume = 40;
    sound_interface->play_music(1);
    // The first pass opens the menu with music and timer running, the second with both at rest. On
    // closing, the menu must bring back the earlier state and not simply start everything. The
    // effects go from 0.4, which is the saved 40 out of 100, to 0 and back.
    for (bool rested : {false, true}) {
        if (rested) sound->pause_music(), frame_timer->disable();
        menu->open();
        frame();
        EXPECT_FALSE(menu->closed);
        EXPECT_TRUE(sound->is_music_paused() && frame_timer->is_disabled());
        EXPECT_EQ(sound->effects_volume, 0);
        tap_home();
        EXPECT_TRUE(menu->closed);
        EXPECT_EQ(sound->is_music_paused(), rested);
        EXPECT_EQ(frame_timer->is_disabled(), rested);
        EXPECT_FLOAT_EQ(sound->effects_volume, 0.4f);
    }
    // The second pass leaves the shared timer disabled.
    frame_timer->enable();
}

TEST_F(OpenMenu, WorksWithoutTheFilesOutsideOfTheArchives) {
    TemporaryFolder empty;
    delete_node(menu);
    // The folder is empty only while the menu is constructed. The new menu takes the place of the
    // shared one, so the end of the suite deletes it.
    game_folder = empty.path;
    menu = create<HomeMenu>(input);
    game_folder = sample_game();
    menu->open();
    frame();
    tap_home();
    EXPECT_TRUE(menu->closed);
}

TEST_F(OpenMenu, AClassicControllersPadMovesThePointer) {
    // On a diagonal the step is shared between both axes: 0.03 divided by the square root of 2 is
    // about 0.0212, so the pointer is equally fast in all directions.
    constexpr f32 kStep = 0.03f, kDiagonal = 0.0212f;
    struct {
        u32 buttons;
        HBMPointer from, to;
        s32 moved;
    } const cases[] = {
        {kClassicUp, {0, 0}, {0, -kStep}, 1},
        {kClassicDown | kClassicRight | kClassicA, {0, 0}, {kDiagonal, kDiagonal}, 1},
        {kClassicLeft, {-0.99f, 0}, {-1, 0}, 1},
        {kClassicLeft | kClassicRight, {0, 0}, {0, 0}, 0},
        {kClassicLeft | kClassicRight | kClassicUp, {0, 0}, {0, 0}, 0},
        {kClassicA, {0, 0}, {0, 0}, 0},
    };
    for (auto& c : cases) {
        HBMPointer pointer = c.from;
        EXPECT_EQ(home_menu_move_cursor(c.buttons, &pointer), c.moved);
        EXPECT_FLOAT_EQ(pointer.x, c.to.x) << c.buttons;
        EXPECT_FLOAT_EQ(pointer.y, c.to.y) << c.buttons;
    }
}
