#pragma once

#include "guest/object_framework/simple_object.h"

struct PlacementRecord;

// Hangs in the stage until the player comes near. Then it drifts after the player, rests, drifts on, and now and then
// splits into two, which split in turn.
struct SelfSpawningEnemy : SimpleObject {
    static constexpr Address kTable = 0x802401A8;

    enum Phase : s32 { kAim = 0, kDrift, kStop = 3, kRest, kBud = 6, kSplit, kSeparate = 11 };

    Member state_function;
    Ptr<ModelInstance> model;
    u8 carries_item;
    u8 unused_189;
    be_s32 wait_frames;
    be_s32 splits_left;  // its halves have as many each
    Ptr<LockedList> movements;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void construct(SelfSpawningEnemy* other_half);
    void* destroy(s32 flag);

    void update();
    void init();
    void wait();
    void wander();

private:
    void start(PlayStage* owner, const Vec2& position);
    void run_phase();
    void aim();
    void decide();
    void split();
    void fly_apart(const Vec2& velocity);
    bool is_lost();
    Death death();
    void add_hit_boxes(s32 half_size);
};
static_assert(sizeof(SelfSpawningEnemy) == 204 && offsetof(SelfSpawningEnemy, splits_left) == 196);
