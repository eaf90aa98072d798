#pragma once

#include "guest/object_framework/simple_object.h"

// A firer's main weapon, with its shots.
struct ShotList : TaskNode {
    be_u32 type;
};

// The player's ship.
struct PlayerObject : SimpleObject {
    static constexpr Address kTable = 0x8023EA08, kType = 0x803986C8;

    u8 unused[220];
    Ptr<ShotList> shot_list;
    u8 unused_396[16];

    u32 equip_a() { return shot_list->type; }
};
static_assert(sizeof(PlayerObject) == 412 && offsetof(PlayerObject, shot_list) == 392);

// Shots of these types go on as long as fire is held; all others need a press each.
inline u32 is_type_18_or_19(PlayerObject*, u32 type) { return type == 18 || type == 19; }
