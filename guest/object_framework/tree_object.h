#pragma once

#include "guest/object_framework/simple_object.h"

struct MissileList;
struct ShotList;

// The last 16 points of a path.
struct PositionTrail {
    static constexpr Address kType = 0x803986D0;

    Vec2 points[16];
    be_u32 next;  // to be overwritten: the oldest

    void construct(const Vec2& point);  // as if it had always been there
    void push(const Vec2& point);
    const Vec2& oldest() const { return points[next]; }
};
static_assert(sizeof(PositionTrail) == 132);

// An option: a ball of light that follows the player's path and fires with the player. Options form a chain, each 15
// frames behind the one it follows, which owns it; the player owns the first. Whoever finishes options also cuts the
// chain in front of them.
struct TreeObject : SimpleObject {
    static constexpr Address kTable = 0x8023E5C0, kType = 0x803987A0;

    PositionTrail trail;
    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<TreeObject> leader;  // null: it follows the player
    Ptr<TreeObject> follower;
    u8 fire_request;
    u8 missile_request;
    Ptr<ShotList> shot_list;
    Ptr<MissileList> missile_list;

    void construct(PlayStage* owner, const Vec2& position, TreeObject* leader);
    void* destroy(s32 flag);

    TreeObject* build();  // a new one at the end of the chain
    TreeObject* parent() { return leader; }
    s32 chain_length();

    // For this one and all that follow it.
    void update_chain(const Vec2& point);  // once a frame: where the player is now
    void request_fire();
    void request_missiles();
    void set_shots(u32 type);
    void set_missiles(u32 type);
    void finish_tree();
    void detach_after();  // finishes only those that follow

    void update();
    void state_start();
    void state_run();
};
static_assert(sizeof(TreeObject) == 340 && offsetof(TreeObject, trail) == 172 &&
              offsetof(TreeObject, state_function) == 304 && offsetof(TreeObject, missile_list) == 336);

// An option and all that follow it: for (TreeObject* option : chain(first)). The first may be null.
struct chain {
    struct Iterator {
        TreeObject* option;
        TreeObject* operator*() const { return option; }
        void operator++() {
            option = option->follower;
            irq_check();
        }
        bool operator!=(const Iterator& end) const { return option != end.option; }
    };

    explicit chain(TreeObject* first_) : first(first_) {}
    Iterator begin() const { return {first}; }
    Iterator end() const { return {nullptr}; }

    TreeObject* first;
};
