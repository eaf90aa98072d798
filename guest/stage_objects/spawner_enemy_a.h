#pragma once

#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/spawner_enemy.h"

// A hatch that opens for SpawnedEnemyA, or in the fourth stage for a swarm of SpawnedEnemyB.
struct SpawnerEnemyA : SpawnerEnemy {
    static constexpr Address kTable = 0x8023FD14;

    enum Phase : s32 { kClosed, kOpening, kReleasing };

    Ptr<LockedList> generators;
    PlacementRecord record;  // how many children at a time, and their interval
    be_s32 palette_step;
    be_s32 wait_frames;
    be_u32 variant;  // 1 in the fourth stage

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);

    void state_init();
    void state_main();
    void spawn_child(s32 index, s32 count);
    void state_wreck();

private:
    void run_phase();
    void fall_apart();
};
static_assert(sizeof(SpawnerEnemyA) == 248 && offsetof(SpawnerEnemyA, variant) == 244);
