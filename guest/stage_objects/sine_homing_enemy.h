#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;
struct PlacementRecord;

// Flies after the player, in ever wider bends when it gets tired, and at last straight on.
struct SineHomingEnemy : StageObject {
    static constexpr Address kTable = 0x8023FBC8;

    Member state_function;
    Ptr<ModelInstanceB> model;
    be_f32 heading;
    be_u32 unused_208;
    u8 carries_item;
    be_u32 age;
    be_s32 palette_step;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);

    void update();
    void init();
    void fly();

private:
    s32 first_palette();
    void turn_to_player();
};
static_assert(sizeof(SineHomingEnemy) == 224 && offsetof(SineHomingEnemy, age) == 216);
