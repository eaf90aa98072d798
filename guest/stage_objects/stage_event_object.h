#pragma once

#include "guest/object_framework/simple_object.h"
#include "guest/stage_maps/resource_file.h"

// Something that happens when this place of the stage comes into the field. The exit is a place by itself, which the
// stage keeps in view.
struct StageEventObject : SimpleObject {
    static constexpr Address kTable = 0x80241080;

    PlacementRecord record;
    Member state_function;
    be_u32 record_index;

    void construct(PlayStage* owner, const Vec2& position, s32 record_index, const PlacementRecord* record);

    void update();
    void state_trigger();
    void state_follow();
};
static_assert(sizeof(StageEventObject) == 216 && offsetof(StageEventObject, state_function) == 200);
