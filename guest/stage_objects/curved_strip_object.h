#pragma once

#include "guest/stage_objects/unbuilt.h"

struct CurvedStripObject : Unbuilt<232, 0x8001A150, const Vec2&, const PlacementRecord*> {
    using Unbuilt::construct;
    void construct(PlayStage* owner, s32 a, s32 b, s32 c) {
        call_address<void, TaskNode*, PlayStage*, s32, s32, s32>(0x8001A240, this, owner, a, b, c);
    }
};
