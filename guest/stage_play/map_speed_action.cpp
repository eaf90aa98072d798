/*
 * Keeps a map and a speed, sets that speed once when run, and finishes. The map has to live until
 * then.
 */
#include "guest/stage_play/map_speed_action.h"

#include "guest/stage_maps/stage_map.h"

void MapSpeedAction::construct(StageMap* map_, f32 speed_) {
    TaskNode::construct(kTable);
    map = map_;
    speed = speed_;
}

GUEST_FUNCTION(80051420, TaskNode::destroy)

GUEST_FUNCTION(800512D0, MapSpeedAction::run)
void MapSpeedAction::run() {
    map->set_speed(0, speed);
    finish();
}
