#pragma once

#include "guest/object_framework/stage_object.h"

struct PlacementRecord;

// What both spawners have in common. They stand in the stage, on the ground or upside down under the ceiling, and send
// out children again and again as long as they live.
struct SpawnerEnemy : StageObject {
    struct vt : StageObject::vt {
        using spawn_child = Slot<40, void(s32 index, s32 count)>;
    };

    Member state_function;
    Ptr<ModelInstance> model;  // null in the first frame

    void update();
    Vec2 centre();  // where the children come out

protected:
    void start(PlayStage* owner, const Vec2& position);
    LockedList* add_generators();
    bool has_waited(be_s32& frames);  // for the next release
    void release(LockedList* generators, const PlacementRecord& record);
    void add_hit_boxes(const Rect& box);  // as it lies when the spawner stands upright
};
static_assert(sizeof(SpawnerEnemy) == 204);

void hang_up(ModelInstance* model);
