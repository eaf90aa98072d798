#pragma once

#include "guest/stage_objects/unbuilt.h"

struct RenderPassObject : Unbuilt<240, 0x80032D90, const Vec2&, const PlacementRecord*> {
    using Unbuilt::construct;
    void construct(PlayStage* owner, const Vec2& position, s32 length, const StageRecord* records) {
        OnGuestStack<Vec2> at(position);
        call_address<void, TaskNode*, PlayStage*, const Vec2&, s32, const StageRecord*>(0x80032FA0, this, owner, at, length,
                                                                                        records);
    }
};
