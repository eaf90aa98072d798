#pragma once

#include "guest/kernel/lists.h"

struct SystemManager;

// The root of the running game: creates the game-wide services and runs the frames.
struct GameApp : TaskNode {
    static constexpr Address kTable = 0x8023C0F0;

    Ptr<SystemManager> system_manager;
    u8 draw_buffers_held;  // while the HOME menu draws the screen itself

    void construct(SystemManager* system_manager);

    void hold_draw_buffers();
    void release_draw_buffers();
};
static_assert(sizeof(GameApp) == 24 && offsetof(GameApp, system_manager) == 16);

void app_tick(GameApp* app);   // once a retrace: a frame, or leaving the game
void frame_run(GameApp* app);  // at most one game update, and the picture

constexpr Global<Ptr<GameApp>> app_object{0x8039A5E4};
constexpr Global<u8> reset_requested{0x8039A5E8};
constexpr Global<u8> power_requested{0x8039A5E9};
constexpr Global<be_s32[10]> frame_countdowns{0x802D6390};  // whoever sets one finds it one lower each frame, down to 0
