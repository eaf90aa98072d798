#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/simple_object.h"

struct DualStateSolidEnemy;
struct PlacementRecord;

// A hub that can't be harmed, and turns with turrets all around it. When the last of them is shot, it breaks apart.
struct PartCarrierObject : SimpleObject {
    static constexpr Address kTable = 0x8023FFC8;

    Member state_function;  // -> whether it is still there
    be_f32 angle;           // its parts add it to their own
    be_f32 spin;
    GuestVector<Ptr<DualStateSolidEnemy>> parts;  // they are the stage's
    be_u32 parts_lost;

    void construct(PlayStage* owner, const Vec2& position, u32 part_count, const PlacementRecord* record);
    void* destroy(s32 flag);

    void update();
    s32 carry_state();
    s32 wreck_state();

    void lose_part();

private:
    void draw();
    void add_explosion(f32 direction);
};
static_assert(sizeof(PartCarrierObject) == 208 && offsetof(PartCarrierObject, parts) == 192);
