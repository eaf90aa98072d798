#pragma once

#include "guest/stage_maps/stage_map.h"

// Reads a stage map's definition when its turn has come. The new layers are black until someone fades them in.
struct DefinitionJob : TaskNode {
    static constexpr Address kTable = 0x80243970;

    GameString path;
    Ptr<StageMap> map;

    void construct(StageMap* map, const char* path);
    void* destroy(s32 flag);

    void run();
};
static_assert(sizeof(DefinitionJob) == 32);
