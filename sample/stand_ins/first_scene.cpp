#include "guest/app/system_manager.h"
#include "guest/data/input_recording.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/input_router.h"
#include "guest/kernel/delegate.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/scenes/first_scene.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/screen_fader.h"
#include "guest/stage_play/play_result.h"
#include "sample/stand_ins/pilot.h"

// Until the game's own scenes are built, the sample has the player choose a ship and play, over and over. The start
// button goes on to the next stage. Who presses nothing is shown around.

namespace {

constexpr u32 kLastStage = 6;  // an extra one
constexpr u32 kPatience = 300;
constexpr s32 kPilotKey = 9;  // after the player's own buttons

struct SampleGame : FrameworkObject {
    static constexpr Address kTable = 0x803BF000;

    Ptr<FirstScene> scene;
    Ptr<ModeSelectScreen> choice;
    Ptr<PlayStage> stage;
    be_u32 number, next;  // of the stage; 0: the player chooses a ship
    be_u32 frames;
    u8 dark;
    PlayResult result;

    void construct(FirstScene* scene_) {
        FrameworkObject::construct();
        vtable = kTable;
        scene = scene_;
    }

    void update() {
        ++frames;
        if (!actions.empty() && dark) watch();
        run_frame();
    }

    // Each begins in the dark, and brings the light itself.
    void step() {
        dark = !dark;
        if (dark) return open();
        screen_fader->fade_out(0);
        actions.append(wait(1));
    }

    void open() {
        number = next;
        frames = 0;
        if (number == 0) {
            next = 1;
            choice = create<ModeSelectScreen>();
            actions.append(choice);
        } else {
            next = 0;
            stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
            stage->construct_for_play(&result, scene, 0, 0x20000, 2, 3, 0, {kRankedPlay, 0, number, 0, 0});
            actions.append_all({wait(8), stage});  // it comes when the fader has calmed down
        }
    }

    void watch() {
        if (number == 0) {
            if (frames == kPatience && choice->phase == ModeSelectScreen::kChoosing) choice->choose(kConfirmButton);
        } else if (!stage->cant_pause) {
            if (!stage->input_router->handlers.find(kPilotKey))
                stage->input_router->add_handler(kPilotKey, create<SamplePilot>(stage));
            if (home_channel->pressed() & kStartButton) {
                next = number % kLastStage + 1;
                stage->finish();
            }
        }
    }
};

void start_scene(FirstScene* scene) {
    scene->FrameworkObject::construct();
    scene->recording = create<InputRecording>(1u, 0x40000u);
    sound_load_data(sound_interface);
    screen_fader->fade_out(0);
    scene->children.append(create<SampleGame>(scene));
}

}  // namespace

GUEST_FUNCTION(F0FF0000, SampleGame::update)
GUEST_FUNCTION(F0FF0004, SampleGame::step)
GUEST_FUNCTION(800701A0, start_scene)
