#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;
struct PlacementRecord;

// A flying platform with turrets above and below. It acts as ground, and nothing harms it.
struct ShooterCarrierEnemy : StageObject {
    static constexpr Address kTable = 0x802418E8;

    Member state_function;
    Ptr<ModelInstanceB> model;
    be_s32 upper_turrets, lower_turrets;  // a decimal digit each: 0 none, 1 a plain one, more: with an item

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);

    void update();
    void state_setup();
    void state_move();

private:
    void add_turrets(u32 digits, f32 y, f32 angle);
};
static_assert(sizeof(ShooterCarrierEnemy) == 212);
