#pragma once

#include "guest/kernel/framework_object.h"

struct SpawnerEnemy;

// Lets a spawner send out its children one after the other.
struct SpawnGenerator : FrameworkObject {
    static constexpr Address kTable = 0x8023FC70;

    Ptr<SpawnerEnemy> spawner;
    be_s32 interval;  // and one frame more
    be_s32 index;
    be_s32 count;  // at least one comes; negative: it goes on for ever

    void construct(SpawnerEnemy* spawner, s32 count, s32 interval);
    void step();
};
static_assert(sizeof(SpawnGenerator) == 128);
