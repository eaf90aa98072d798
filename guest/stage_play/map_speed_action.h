#pragma once

#include "guest/kernel/lists.h"

struct StageMap;

// Sets how fast the map scrolls when its turn comes.
struct MapSpeedAction : TaskNode {
    static constexpr Address kTable = 0x80240350;

    Ptr<StageMap> map;
    be_f32 speed;

    void construct(StageMap* map, f32 speed);
    void run();
};
static_assert(sizeof(MapSpeedAction) == 24);
