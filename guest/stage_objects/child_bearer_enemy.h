#pragma once

#include "guest/object_framework/stage_object.h"

struct TrailingModel;

// Keeps in front of the player, wherever the stage goes, with a plate at each of its corners. Again and again it opens
// and lets a burst of children out (BearerChild). After ten seconds it leaves.
struct ChildBearerEnemy : StageObject {
    static constexpr Address kTable = 0x80241878;

    enum Phase : s32 { kStart = 0, kClosed = 1, kOpen = 3, kOpening = 4, kClosing = 5 };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<TrailingModel> plates[4];
    be_f32 speed;
    be_u32 wait_frames;
    be_u32 follow_frames;
    be_u32 dying_frames;

    void construct(PlayStage* owner, const Vec2& position);

    void update();
    void state_setup();
    void state_main();
    void state_destroyed();

private:
    void follow();
    void work();
    void release_children();
    void lose();
};
static_assert(sizeof(ChildBearerEnemy) == 236 && offsetof(ChildBearerEnemy, speed) == 220);
