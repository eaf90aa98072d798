#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/simple_object.h"

struct TreeObject;

// What a firer on the player's side has in the air, and the type of weapon that it fires now: its main shots, and its
// missiles. The player has such lists, and so has each option.
struct ShotList : TaskNode {
    static constexpr Address kTable = 0x8023E9D8;

    be_u32 type;
    GuestVector<Ptr<SimpleObject>> shots;

    void construct() { TaskNode::construct(kTable); }
    void set_kind(u32 type_) { type = type_; }
};
struct MissileList : TaskNode {
    static constexpr Address kTable = 0x8023E9A8;

    be_u32 type;
    GuestVector<Ptr<SimpleObject>> missiles;

    void construct() { TaskNode::construct(kTable); }
    void set_kind(u32 type_) { type = type_; }
};
static_assert(sizeof(ShotList) == 32 && sizeof(MissileList) == 32);

// The player's ship.
struct PlayerObject : SimpleObject {
    static constexpr Address kTable = 0x8023EA08, kType = 0x803986C8;

    u8 unused_172[164];
    Ptr<TreeObject> option_chain;  // the first option
    u8 unused_340[16];
    be_s32 chain_counter;  // chain bonuses in a row
    u8 unused_360[20];
    be_s32 ship_kind;
    u8 unused_384[8];
    Ptr<ShotList> shot_list;
    Ptr<MissileList> missile_list;
    u8 unused_400[12];

    u32 equip_a() { return shot_list->type; }
    u32 equip_b() { return missile_list->type; }

    // Of a DropItem's kind. Collecting gives its benefit and score -> how many chain bonuses came in a row.
    s32 collect_item(s32 kind) { return call_address<s32, PlayerObject*, s32>(0x800262D0, this, kind); }
    void on_item_kind(s32 kind) { call_address<void, PlayerObject*, s32>(0x80026430, this, kind); }  // missed one

    void release_node() { call_address<void, PlayerObject*>(0x80023F60, this); }  // finishes all options

    // For the player and its options alike.
    static void fire(PlayStage* stage, ShotList* list, const Vec2& place, SimpleObject* firer) {
        OnGuestStack<Vec2> at(place);
        call_address<void, PlayStage*, ShotList*, const Vec2*, SimpleObject*>(0x80024E40, stage, list, at.get(), firer);
    }
    static void launch_missile(PlayStage* stage, MissileList* list, const Vec2& place, SimpleObject* firer) {
        OnGuestStack<Vec2> at(place);
        call_address<void, PlayStage*, MissileList*, const Vec2*, SimpleObject*>(0x80025E40, stage, list, at.get(),
                                                                                  firer);
    }
};
static_assert(sizeof(PlayerObject) == 412 && offsetof(PlayerObject, option_chain) == 336 &&
              offsetof(PlayerObject, shot_list) == 392);

// Shots of these types go on as long as fire is held; all others need a press each.
inline u32 is_type_18_or_19(PlayerObject*, u32 type) { return type == 18 || type == 19; }
