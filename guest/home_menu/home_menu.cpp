#include "guest/home_menu/home_menu.h"

#include "guest/app/video_system.h"
#include "guest/input/kpad_manager.h"
#include "guest/input/remote_reader.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/power.h"
#include "guest/kernel/vec2.h"
#include "guest/platform/os.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/sound/sound_interface.h"
#include "guest/sound/sound_manager.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kIdleAtFirst{0x8023C868}, kRun{0x8023C940}, kIdle{0x8023C94C};
constexpr Constant<Member> kSetAllowed{0x8023C934};

constexpr Constant<f32> kZero{0x8039B648};
constexpr Constant<f32> kPointerMin{0x8039B680}, kPointerMax{0x8039B650};
constexpr Constant<f32> kStep{0x8039B678}, kDiagonalStep{0x8039B67C}, kStickDivisor{0x8039B684};
constexpr Constant<f32> kFullVolume{0x8039B660};
constexpr Text kOtherProgram{0x80398620};

constexpr Global<u8> reset_pressed{0x8039A600}, power_pressed{0x8039A601};

void home_menu_on_reset() { reset_pressed = 1; }
void home_menu_on_power() { power_pressed = 1; }

f32 within_screen(f32 coordinate) { return std::clamp<f32>(coordinate, kPointerMin, kPointerMax); }

bool move_with_stick(HBMPointer* pointer, f32 stick_x, f32 stick_y) {
    f32 x = within_screen(stick_x / kStickDivisor), y = within_screen(stick_y / kStickDivisor);
    if (x == kZero && y == kZero) return false;
    *pointer = {within_screen(pointer->x + x), within_screen(pointer->y - y)};
    return true;
}

bool is_usable(s32 probe_result) {
    constexpr s32 kUsable[] = {0, -2, -3, -4, -7};
    return std::find(std::begin(kUsable), std::end(kUsable), probe_result) != std::end(kUsable);
}

}  // namespace

GUEST_FUNCTION(80010270, home_menu_on_reset)
GUEST_FUNCTION(80010280, home_menu_on_power)
GUEST_FUNCTION(80010320, pair_static_init<0x8039A5F8, 0x8039B6B0, 0x8039B648>)
GUEST_FUNCTION(8000E580, FrameworkObject::destroy)
GUEST_FUNCTION(8000E5F0, LockedList::destroy)
GUEST_FUNCTION(8000E650, LockedList::destroy)

GUEST_FUNCTION(8000E6B0, HomeMenu::construct)
void HomeMenu::construct(RemoteReader* reader_) {
    FrameworkObject::construct();
    vtable = kTable;
    reader = reader_;
    closed = enabled = 1;
    allowed = 0;
    content_open_archive(3, &archive_3);
    content_open_archive(5, &archive_5);
    first_copy = second_copy = archive_3;
    OSSetResetCallback(home_menu_on_reset);
    OSSetPowerCallback(home_menu_on_power);
    reset_pressed = power_pressed = 0;
    load_texture();
    for (HBMKPadData& controller : controllers) controller = {nullptr, {kZero, kZero}, 0};
    load_resources(&data, &second_layout);
    HBMCreate(&data);
    load_sound();
    state_function = kIdleAtFirst;
}

GUEST_FUNCTION(8000EB50, HomeMenu::destroy)
void* HomeMenu::destroy(s32 flag) {
    release_files();
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8000ECD0, HomeMenu::is_enabled)
GUEST_FUNCTION(8000ECE0, HomeMenu::set_enabled)
GUEST_FUNCTION(8000ECF0, HomeMenu::is_allowed)
GUEST_FUNCTION(8000ED00, HomeMenu::set_allowed)

// The game stands still from here on: its music, its effects and the pace at which it leaves out frames.
GUEST_FUNCTION(8000EE00, HomeMenu::open)
void HomeMenu::open() {
    for (s32 channel : times(4u)) KPADEnableDPD(channel);
    closed = 0;
    HBMInit();
    SoundManager* sound = sound_interface->manager;
    paused_music = !sound->is_music_paused();
    if (paused_music) sound->pause_music();
    sound->set_effects_volume(kZero);
    disabled_pacing = !frame_timer->is_disabled();
    if (disabled_pacing) frame_timer->disable();
    state_function = kRun;
}

void HomeMenu::close() {
    closed = 1;
    state_function = kIdle;
    SoundManager* sound = sound_interface->manager;
    if (paused_music) sound->resume_music();
    sound->set_effects_volume(f32(u32(save_data->effects_volume)) / kFullVolume);
    if (disabled_pacing) frame_timer->enable();
    video_reset_2d_state(video_system);
    for (s32 channel : times(4u)) KPADDisableDPD(channel);
    wpad_disconnect_others();
}

GUEST_FUNCTION(8000EDB0, HomeMenu::update)
void HomeMenu::update() {
    state_function.call(this);
    reset_pressed = 0;  // there is no controller to be stopped
    if (power_pressed) OSReturnToMenu();
}

GUEST_FUNCTION(8000FC10, HomeMenu::idle)

GUEST_FUNCTION(8000F300, home_menu_run)
void home_menu_run(HomeMenu* menu) {
    for (s32 channel : times(4u)) menu->read_controller(channel);
    if (HBMCalc(menu->controllers) < 0) {
        HBMDraw();
        return video_reset_2d_state(video_system);
    }
    if (hbm_get_result() != kBackToGame) save_manager->keep_data();
    switch (hbm_get_result()) {
    case kToSystemMenu: system_return_to_menu();
    case kRestartGame: system_restart(0);
    case kLaunchProgram: {
        GameString path(kOtherProgram);
        system_launch_path(&path);
    }
    case kBackToGame: break;
    }
    menu->close();
}

void HomeMenu::read_controller(s32 channel) {
    HBMKPadData& controller = controllers[channel];
    KPADStatus& status = status_buffers[channel][0];
    probe_results[channel] = WPADProbe(channel, &device_types[channel]);
    controller.type = device_types[channel];
    read_counts[channel] = s32(KPADRead(channel, &status, 16));
    status = reader->call<RemoteReader::vt::channel>(channel)->status;
    if (!is_usable(probe_results[channel])) {
        controller.status = nullptr;
        return;
    }
    controller.status = &status;
    bool moved = false;
    if (controller.type == kWithClassic) {
        moved = home_menu_move_cursor(status.classic.held, &controller.pointer);
        moved |= move_with_stick(&controller.pointer, status.classic.left_x, status.classic.left_y);
    }
    if (!moved && status.pointer_valid > 0) controller.pointer = {status.pointer_x, status.pointer_y};
}

GUEST_FUNCTION(8000F150, home_menu_move_cursor)
s32 home_menu_move_cursor(u32 buttons, HBMPointer* pointer) {
    s32 x = bool(buttons & kClassicRight) - bool(buttons & kClassicLeft);
    s32 y = bool(buttons & kClassicDown) - bool(buttons & kClassicUp);
    s32 pressed = std::popcount(buttons & (kClassicRight | kClassicLeft | kClassicDown | kClassicUp));
    if (pressed == 0 || pressed != std::abs(x) + std::abs(y)) return 0;  // opposite directions
    f32 step = pressed == 2 ? kDiagonalStep : kStep;
    *pointer = {within_screen(pointer->x + f32(x) * step), within_screen(pointer->y + f32(y) * step)};
    return 1;
}

GUEST_FUNCTION(8000ED10, make_home_menu_action)
HomeMenuAction* make_home_menu_action(HomeMenu* target, u8 value) { return create<HomeMenuAction>(target, value); }

void HomeMenuAction::construct(HomeMenu* target_, u8 value_) {
    TaskNode::construct(kTable);
    target = target_;
    function = kSetAllowed;
    value = value_;
}

GUEST_FUNCTION(80010290, HomeMenuAction::run)
void HomeMenuAction::run() {
    function.call(target, value);
    finish();
}

GUEST_FUNCTION(800102E0, HomeMenuAction::destroy)
