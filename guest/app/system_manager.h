#pragma once

#include "guest/kernel/framework_object.h"

struct ControllerInput;
struct PlayScene;
struct RemoteChannel;

// Runs the play scene each frame, or the HOME menu in its place.
struct SystemManager : FrameworkObject {
    static constexpr Address kTable = 0x80246A60;

    enum Mode : u32 { kStarting, kPlaying, kHomeMenuOpen };

    be_u32 mode;
    be_u32 unused[4];
    Ptr<PlayScene> play_scene;
    Ptr<ControllerInput> input;
    Ptr<LockedList> list;  // cleared when the HOME menu opens
    be_u32 unused_end;

    void construct();
    void* destroy(s32 flag);
    void run();

    // What it does in each mode.
    void start_state();
    void play();
    void show_home_menu();
};
static_assert(sizeof(SystemManager) == 148 && offsetof(SystemManager, play_scene) == 132);

constexpr Global<Ptr<RemoteChannel>> home_channel{0x8039A974};  // whose HOME button opens the menu
