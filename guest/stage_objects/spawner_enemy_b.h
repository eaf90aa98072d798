#pragma once

#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/spawner_enemy.h"

// A pot whose lid opens for SpawnedEnemyC. It acts as ground, its wreck too.
struct SpawnerEnemyB : SpawnerEnemy {
    static constexpr Address kTable = 0x8023FCB0;

    enum Phase : s32 { kClosed, kOpening, kReleasing, kClosing };
    enum WreckPhase : s32 { kHit, kFallingIn, kFallenIn };

    Ptr<ModelInstance> lid;  // null until it first opens
    Ptr<LockedList> generators;
    be_u32 unused_212;
    u8 hangs;
    PlacementRecord record;  // how many children at a time, and their interval
    be_s32 wreck_frames;
    be_s32 wait_frames;

    void construct(PlayStage* owner, const Vec2& position, u8 hangs, const PlacementRecord* record);

    void update();
    void state_init();
    void state_main();
    void spawn_child(s32 index, s32 count);
    void state_wreck();

private:
    void run_phase();
    void open_lid();
    void fall_apart();
};
static_assert(sizeof(SpawnerEnemyB) == 256 && offsetof(SpawnerEnemyB, record) == 220);
