/*
 * A task that runs once: it keeps a map and a path, and when run has the map read its definition,
 * then finishes.
 */
#include "guest/stage_play/map_definition_load_task.h"

#include "guest/kernel/framework_object.h"
#include "guest/stage_maps/stage_map.h"

// The map is kept as a pointer and has to live until the task has run.
void MapDefinitionLoadTask::construct(StageMap* map_, const char* path_) {
    TaskNode::construct(kTable);
    map = map_;
    path.construct(path_);
}

GUEST_FUNCTION(8007C150, MapDefinitionLoadTask::destroy)
void* MapDefinitionLoadTask::destroy(s32 flag) {
    // Construction made the string by hand, so it is destroyed by hand, before the base class
    // gives up the task itself.
    path.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8007C1C0, TaskNode::destroy)
GUEST_FUNCTION(8007C300, TaskNode::destroy)
GUEST_FUNCTION(8007C340, TaskNode::destroy)
GUEST_FUNCTION(8007C380, TaskNode::destroy)
GUEST_FUNCTION(8007C3C0, TaskNode::destroy)
GUEST_FUNCTION(8007C200, FrameworkObject::destroy)
GUEST_FUNCTION(8007C280, FrameworkObject::destroy)

GUEST_FUNCTION(8007BF60, MapDefinitionLoadTask::run)
void MapDefinitionLoadTask::run() {
    map->definition_read(path.c_str());
    finish();
}
