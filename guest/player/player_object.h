#pragma once

#include "guest/object_framework/tree_object.h"
#include "guest/player/weapon_lists.h"

struct ModelInstanceB;
struct RemoteChannel;

// What the player shares with its shields. Whoever goes last deletes it.
struct PlayerSharedState {
    be_s32 holders;
    u8 is_leaving;  // through the stage's exit: all of them are drawn further to the front

    void release() {
        if (--holders <= 0) game_delete(this);
    }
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
    be_f32 bank;                   // how far it leans: from -6, rising, to 6, sinking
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

    // player_object.cpp: how it flies, is lost and comes back

    void construct(s32 score_slot, PlayStage* owner, u32);
    void* destroy(s32 flag);
    void change_ship(u32 kind);

    void update();
    void state_restart();
    void state_play();
    void state_idle() {}  // lost: the stage makes a new one for the next life
    void state_appear();  // has left the stage, until the next one begins

    void lose_options();
    void lose_equipment();  // options, shields, weapons and speed
    f32 speed();

    // player_items.cpp: what it collects, and what it makes of that

    // Of a DropItem's kind. Collecting gives its benefit and score -> how many chain bonuses came in a row.
    s32 collect_item(s32 kind);
    void miss_item(s32 kind);
    void reset_chain_counter() { chain_counter = 0; }
    void activate_gauge_item(u32 item);
    u32 add_all_options();  // gives it all the options that it can have -> how many are new

    // player_weapons.cpp: for the player and its options alike

    static void fire(PlayStage* stage, ShotList* list, const Vec2& place, SimpleObject* firer);
    static void launch_missile(PlayStage* stage, MissileList* list, const Vec2& place, SimpleObject* firer);
    u32 shot_type() { return shot_list->type; }
    u32 missile_type() { return missile_list->type; }
    void set_shots(u32 type);
    void set_missiles(u32 type);

private:
    bool touches_ground();
    void be_lost();
    void steer();
    void lean(u32 direction, f32 distance);
    bool reaches_exit();
    void leave();
    void use_weapons();
    void show_body();
    void glow();
    void add_hit_boxes();

    void speed_up();
    void add_option();
    s32 option_limit();
    void add_shield(u32 item);
};
static_assert(sizeof(PlayerObject) == 412 && offsetof(PlayerObject, side_list) == 316 &&
              offsetof(PlayerObject, option_chain) == 336 && offsetof(PlayerObject, spare_vector) == 364 &&
              offsetof(PlayerObject, shield_active) == 388 && offsetof(PlayerObject, shared_state) == 408);

constexpr u32 kShipKinds = 5;
inline u32 known_ship_kind(u32 kind) { return kind < kShipKinds ? kind : 0; }  // files may name others

// Shots of these types go on as long as fire is held; all others need a press each.
inline u32 fires_while_held(PlayerObject*, u32 type) { return type == ShotKind::kBeam || type == ShotKind::kWideBeam; }

// Its own sounds are left out where the stage wants it quiet. Options never make any.
void play_player_sound(PlayStage* stage, u32 sound);
