#include "guest/app/system_manager.h"

#include "guest/app/game_app.h"
#include "guest/app/game_main.h"
#include "guest/app/video_system.h"
#include "guest/display/animation_set.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/play_scene.h"

namespace {

constexpr Global<Ptr<const char>> animation_file{0x80399288};
constexpr Text kHomePressed{0x80246A40};

// These two animations are drawn off their place in the file.
constexpr u32 kMisplaced[] = {119, 124};

void load_animations() {
    animation_set = create<AnimationSet>(animation_file.get());
    OnGuestStack<Vec2i> by{-4, -16};
    for (u32 animation : kMisplaced) animation_set->offset_parts(animation, by);
}

}  // namespace

GUEST_FUNCTION(800AFF30, SystemManager::construct)
void SystemManager::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    mode = kStarting;
    play_scene = nullptr;
    input = create<ControllerInput>();
    children.append(input);
    home_channel = input->call<ControllerInput::vt::channel>(0);
    home_menu = create<HomeMenu>(input);
    for (u32 slot : {kLayerSlotA, kLayerSlotB, kPlayFieldSlot})
        video_system->create_texture_target(slot, {640, 480}, kGXRGBA8);
    list = make_parallel_list(0);
}

GUEST_FUNCTION(800B0100, SystemManager::destroy)
void* SystemManager::destroy(s32 flag) {
    delete_node(home_menu);
    home_menu = nullptr;
    if (animation_set) animation_set->call<AnimationSet::vt::destroy>(1);
    animation_set = nullptr;
    delete_node(play_scene);
    delete_node(list);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(F000701C, SystemManager::run)
void SystemManager::run() {
    if (mode == kStarting) start_state();
    else if (mode == kPlaying) play();
    else show_home_menu();
}

GUEST_FUNCTION(800B0230, SystemManager::start_state)
void SystemManager::start_state() {
    if (!animation_set) load_animations();
    for (s32 channel : times(4u)) KPADDisableDPD(channel);
    play_scene = create<PlayScene>(&chosen_definition);
    mode = kPlaying;
}

void SystemManager::play() {
    if (home_channel->held & kHomeButton) {
        u8 allowed = home_menu->is_allowed();
        OSReport(kHomePressed, allowed);
        if (allowed && home_menu->is_enabled()) {
            list->clear();
            app_object->hold_draw_buffers();
            home_menu->open();
            home_menu->tick();
            mode = kHomeMenuOpen;
            return;
        }
    }
    play_scene->tick();
}

void SystemManager::show_home_menu() {
    home_menu->tick();
    if (!home_menu->closed) return;
    app_object->release_draw_buffers();
    mode = kPlaying;
}
