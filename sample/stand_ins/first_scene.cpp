#include "guest/app/system_manager.h"
#include "guest/data/game_params.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/save_manager.h"
#include "guest/scenes/first_scene.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/screen_fader.h"
#include "sample/stand_ins/scenes.h"

namespace {

void open_mode_select(FrameworkObject* scene) { scene->actions.append(create<ModeSelectScreen>()); }

constexpr SampleScene kScenes[] = {
    {3260, open_stage_1},
    {3260, open_stage_2},
    {3260, open_stage_3},
    {3260, open_stage_4},
    {3260, open_stage_5},
    {3260, open_extra_stage},
    {1200, open_waves},
    {1800, open_cavern},
    {600, open_sprites},
    {0, open_mode_select},
};

struct SampleTour : FrameworkObject {
    static constexpr Address kTable = 0x803BF000;

    be_u32 scene;
    be_s32 frames_left;

    void construct() {
        FrameworkObject::construct();
        vtable = kTable;
        sound_load_data(sound_interface);
        screen_fader->fade_out(0);
    }

    void step() {
        if (--frames_left > 0 && !(home_channel->pressed() & kStartButton)) return;
        if (scene == 0) screen_fader->fade_in(game_params->fade_frames);
        actions.clear();
        children.clear();
        const SampleScene& next = kScenes[scene % std::size(kScenes)];
        scene += 1;
        frames_left = next.frames;
        next.open(this);
    }
};
static_assert(sizeof(SampleTour) <= sizeof(FirstScene));

void start_tour(SampleTour* tour) { tour->construct(); }

void start_saves(SaveManager* manager) { manager->FrameworkObject::construct(); }

}  // namespace

GUEST_FUNCTION(F0FF0000, SampleTour::step)
GUEST_FUNCTION(800701A0, start_tour)
GUEST_FUNCTION(800AEED0, start_saves)
