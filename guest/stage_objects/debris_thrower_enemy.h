#pragma once

#include "guest/object_framework/simple_object.h"

struct PlacementRecord;

// A place in the stage from which a swarm of debris (EnemyPart) flies into the field.
struct DebrisThrowerEnemy : SimpleObject {
    static constexpr Address kTable = 0x802414D0;

    be_s32 parts;
    be_s32 half_height;  // of the swarm

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void update();

private:
    void throw_part();
};
static_assert(sizeof(DebrisThrowerEnemy) == 180);
