#pragma once

#include "guest/object_framework/simple_object.h"

struct PlayerObject;

// What the player collects. It keeps its place in the stage; inside the ground it stays buried until it is dug out.
struct DropItem : SimpleObject {
    static constexpr Address kTable = 0x8023E378;

    enum Kind : s32 {
        kGaugeStep = 0,
        kScreenWeapon = 1,
        kExtraLife = 2,
        kChainBonus = 3,  // worth more with each one, until the player misses one
    };

    Member state_function;
    Ptr<ModelInstance> model;
    be_s32 kind;
    be_s32 pickups_left;
    be_s32 pause_frames;  // hidden between two pickups

    void construct(PlayStage* owner, const Vec2& position, s32 kind, s32 pickups);

    void update();
    void state_buried();
    void state_normal();

private:
    u32 corners_in_ground();
    void dig_out();
    void collect(PlayerObject* player);
};
static_assert(sizeof(DropItem) == 200 && offsetof(DropItem, pause_frames) == 196);

u32 pickup_chain_points(s32 chain);  // for the last of so many chain bonuses in a row
