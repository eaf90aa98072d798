#pragma once

#include "guest/object_framework/tree_object.h"
#include "guest/player/weapon_lists.h"

struct ModelInstanceB;
struct RemoteChannel;

// What the player shares with its shields; whoever goes last deletes it.
struct PlayerSharedState {
    be_s32 holders;
    u8 is_leaving;  // through the stage's exit: all of them are drawn further to the front
};
static_assert(sizeof(PlayerSharedState) == 8);

// The player's ship.
struct PlayerObject : SimpleObject {
    static constexpr Address kTable = 0x8023EA08, kType = 0x803986C8;

    PositionTrail trail;
    Member state_function;

    Ptr<LockedList> side_list;    // its shields
    Ptr<LockedList> action_list;  // what the rear model shows next
    Ptr<ModelInstanceB> body;
    Ptr<ModelInstance> rear_model;
    Ptr<ModelInstance> flash_model;
    Ptr<TreeObject> option_chain;  // the first option
    be_f32 bank;                   // how far it leans, chooses the picture of the body
    be_u32 speed_level;            // 0 to 5

    be_s32 score_slot;
    be_u32 unused_352;
    be_s32 chain_counter;  // chain bonuses in a row
    be_u32 unused_360;
    GuestVector<be_u32> spare_vector;

    be_s32 invulnerable_frames;
    be_u32 ship_kind;  // 0 to 4
    be_u32 glow_counter;
    u8 shield_active;  // a shield takes all hits

    Ptr<ShotList> shot_list;
    Ptr<MissileList> missile_list;
    Ptr<LockedList> body_list;
    Ptr<RemoteChannel> controls;
    Ptr<PlayerSharedState> shared_state;

    void construct(s32 score_slot_, PlayStage* owner_, u32 kind) {
        call_address<void, PlayerObject*, s32, PlayStage*, u32>(0x80023650, this, score_slot_, owner_, kind);
    }
    void build_parts(u32 kind) { call_address<void, PlayerObject*, u32>(0x80023BB0, this, kind); }  // another ship
    void reset_parts() { call_address<void, PlayerObject*>(0x80023FB0, this); }   // takes away all that it carries
    void release_node() { call_address<void, PlayerObject*>(0x80023F60, this); }  // finishes all options

    // Gives it all the options that it can have -> how many are new.
    u32 build_option_tree() { return call_address<u32, PlayerObject*>(0x80029290, this); }

    u32 equip_a() { return shot_list->type; }
    u32 equip_b() { return missile_list->type; }
    f32 speed() { return call_address<f32, PlayerObject*>(0x80024090, this); }

    // Of a DropItem's kind. Collecting gives its benefit and score -> how many chain bonuses came in a row.
    s32 collect_item(s32 kind) { return call_address<s32, PlayerObject*, s32>(0x800262D0, this, kind); }
    void on_item_kind(s32 kind) { call_address<void, PlayerObject*, s32>(0x80026430, this, kind); }  // missed one
    void reset_chain_counter() { chain_counter = 0; }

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
static_assert(sizeof(PlayerObject) == 412 && offsetof(PlayerObject, side_list) == 316 &&
              offsetof(PlayerObject, option_chain) == 336 && offsetof(PlayerObject, spare_vector) == 364 &&
              offsetof(PlayerObject, shield_active) == 388 && offsetof(PlayerObject, shared_state) == 408);

constexpr u32 kShipKinds = 5;
inline u32 known_ship_kind(u32 kind) { return kind < kShipKinds ? kind : 0; }  // files may name others

// Shots of these types go on as long as fire is held; all others need a press each.
inline u32 is_type_18_or_19(PlayerObject*, u32 type) { return type == 18 || type == 19; }
