#pragma once

#include "guest/object_framework/stage_object.h"

// It stops the stage and sends its ChainedStageObjects at the player, one after the other.
struct StageScriptTarget : StageObject {
    u8 unused[33];
    u8 node_done;  // the object that it sent for an option has finished that
};
static_assert(offsetof(StageScriptTarget, node_done) == 221);
