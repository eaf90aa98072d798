#pragma once

#include "guest/kernel/framework_object.h"

struct ControllerInput;
struct PlayScene;

// Runs the play scene each frame, or the HOME menu in its place.
struct SystemManager : FrameworkObject {
    static constexpr Address kTable = 0x80246A60;

    be_u32 mode;  // which of its states it is in
    be_u32 unused[4];
    Ptr<PlayScene> play_scene;
    Ptr<ControllerInput> input;
    Ptr<LockedList> list;  // cleared when the HOME menu opens
    be_u32 unused_end;

    void construct();
    void* destroy(s32 flag);
    void run();

    // Its states.
    void start_state();
    void play();
    void show_home_menu();
};
static_assert(sizeof(SystemManager) == 148 && offsetof(SystemManager, play_scene) == 132);
