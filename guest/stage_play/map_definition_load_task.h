#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/strings.h"

struct StageMap;

// Reads a stage map's definition when its turn has come.
struct MapDefinitionLoadTask : TaskNode {
    static constexpr Address kTable = 0x802430A8;

    Ptr<StageMap> map;
    GameString path;

    void construct(StageMap* map, const char* path);
    void* destroy(s32 flag);
    void run();
};
static_assert(sizeof(MapDefinitionLoadTask) == 32);
