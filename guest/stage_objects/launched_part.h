#pragma once

#include "guest/object_framework/simple_object.h"

struct ModelInstanceB;

// A small missile that flies straight on. One with a palette of its own ends at the ground, others fly through it.
struct LaunchedPart : SimpleObject {
    static constexpr Address kTable = 0x80240910;

    enum Phase : s32 { kAppearing, kFlying };

    Ptr<ModelInstanceB> sprite;
    be_s32 frame;
    be_s32 direction;  // of 16, clockwise from straight down
    Ptr<const be_u16> palette;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, const be_u16* palette);
    void update();

private:
    void appear();
};
static_assert(sizeof(LaunchedPart) == 188);
