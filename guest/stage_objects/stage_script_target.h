#pragma once

#include "guest/object_framework/stage_object.h"
#include "runtime/core/threads.h"

// It stops the stage and sends its ChainedStageObjects at the player, one after the other.
struct StageScriptTarget : StageObject {
    u8 unused[33];
    u8 node_done;  // the object that it sent for an option has finished that
    u8 unused_222[30];

    void construct(PlayStage* owner, const Vec2& position) {
        OnGuestStack<Vec2> at(position);
        call_address<void, StageScriptTarget*, PlayStage*, const Vec2&>(0x80037050, this, owner, at);
    }
};
static_assert(sizeof(StageScriptTarget) == 252 && offsetof(StageScriptTarget, node_done) == 221);
