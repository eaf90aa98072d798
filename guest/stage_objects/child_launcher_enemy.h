#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;

// Bobs up and down in its place of the stage, or drifts through the field, and launches a LauncherChild again and
// again.
struct ChildLauncherEnemy : StageObject {
    static constexpr Address kTable = 0x80241300;

    enum Phase : s32 { kClosed, kOpening, kClosing };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<LockedList> sweeps;  // the movement up and down
    be_s32 dying_frames;
    be_u32 closed_frames;
    Vec2 start;       // only its height counts: the middle of the sweeps
    Vec2 last_place;  // at the frame's start
    u8 drifts;
    be_f32 side;          // 1 or -1: its sweeps begin at the bottom or at the top
    be_s32 frames_ahead;  // by which a drifting one is ahead in its first sweep
    Ptr<PaletteCycle> palette;
    be_f32 glide_heading, glide_speed;

    void construct(PlayStage* owner, const Vec2& position, s32 drifts, s32 frames_ahead);
    void* destroy(s32 flag);

    void update();
    void state_start();
    void state_main();
    void state_dying();

private:
    void start_drifting();
    LockedList* make_sweep();
    void work();
    void launch();
    void lose();
};
static_assert(sizeof(ChildLauncherEnemy) == 256 && offsetof(ChildLauncherEnemy, side) == 236);

// Flies straight on, whatever the stage does. It can't be shot.
struct LauncherChild : SimpleObject {
    static constexpr Address kTable = 0x802412A8;

    enum Phase : s32 { kAppearing, kFlying };

    Ptr<ModelInstance> model;

    void construct(PlayStage* owner, const Vec2& position);
    void update();
};
static_assert(sizeof(LauncherChild) == 176);
