#include "guest/app/system_manager.h"
#include "guest/app/video_system.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/play_scene/play_scene.h"
#include "guest/saves/save_manager.h"
#include "guest/sound/sound_interface.h"
#include "sample/stand_ins/scenes.h"

namespace {

constexpr SampleScene kScenes[] = {
    {240, open_title},
    {3260, open_first_map},
    {1200, open_stage},
    {1800, open_cavern},
    {1500, open_plants},
    {1500, open_walls},
    {600, open_sprites},
};

struct SampleTour : FrameworkObject {
    static constexpr Address kTable = 0x803BF000;

    be_u32 scene;
    be_s32 frames_left;

    void construct() {
        FrameworkObject::construct();
        vtable = kTable;
        sound_load_data(sound_interface);
        play_scene_copy_pass_flag = 1;
        home_menu->set_allowed(1);
    }

    void step() {
        if (--frames_left > 0 && !(home_channel->pressed() & kStartButton)) return;
        actions.clear();
        children.clear();
        const SampleScene& next = kScenes[scene % std::size(kScenes)];
        scene += 1;
        frames_left = next.frames;
        next.open(this);
    }
};
static_assert(sizeof(SampleTour) <= sizeof(PlayScene));

void start_tour(SampleTour* tour, const GameString*) { tour->construct(); }

void start_saves(SaveManager* manager) { manager->FrameworkObject::construct(); }

}  // namespace

GUEST_FUNCTION(F0FF0000, SampleTour::step)
GUEST_FUNCTION(80083C90, start_tour)
GUEST_FUNCTION(800AEED0, start_saves)
