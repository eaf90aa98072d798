#include "guest/app/system_manager.h"
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/input_router.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/save_manager.h"
#include "guest/scenes/first_scene.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/screen_fader.h"
#include "guest/stage_play/play_result.h"
#include "sample/stand_ins/pilot.h"
#include "sample/stand_ins/scenes.h"

namespace {

constexpr u32 kExtraStage = 6;
constexpr s32 kStageFrames = 3260;

// Leads through the sample: a play in each stage, then the sprites, and the screen where one chooses a ship.
struct SampleTour : FrameworkObject {
    static constexpr Address kTable = 0x803BF000;

    Ptr<PlayStage> stage;  // without a pilot yet
    be_s32 frames_left;
    Ptr<InputRecording> recording;  // where the stage looks for it
    be_u32 scene;
    PlayResult result;

    void construct() {
        FrameworkObject::construct();
        vtable = kTable;
        sound_load_data(sound_interface);
        screen_fader->fade_out(0);
    }

    void step() {
        if (stage && stage->input_router) {
            stage->input_router->add_handler(9, create<SamplePilot>(stage));
            stage = nullptr;
        }
        bool goes_on = --frames_left > 0 && !children.empty() && !(home_channel->pressed() & kStartButton);
        if (goes_on) return;
        actions.clear();
        children.clear();
        stage = nullptr;
        open(scene++ % (kExtraStage + 2));
    }

    void open(u32 number) {
        frames_left = kStageFrames;
        if (number < kExtraStage) return open_stage(number + 1);
        screen_fader->fade_in(game_params->fade_frames);
        if (number == kExtraStage) open_sprites(this);
        else actions.append(create<ModeSelectScreen>());
    }

    void open_stage(u32 number) {
        document_values_read();
        stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
        stage->construct_for_play(&result, reinterpret_cast<FirstScene*>(this), 0, 0, 2, 3, 0,
                                  {kJourney, 0, number, 0, 0});
        children.append(stage);
    }
};
static_assert(sizeof(SampleTour) <= sizeof(FirstScene) &&
              offsetof(SampleTour, recording) == offsetof(FirstScene, recording));

void start_tour(SampleTour* tour) { tour->construct(); }

void start_saves(SaveManager* manager) { manager->FrameworkObject::construct(); }

}  // namespace

GUEST_FUNCTION(F0FF0000, SampleTour::step)
GUEST_FUNCTION(800701A0, start_tour)
GUEST_FUNCTION(800AEED0, start_saves)
