#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/simple_object.h"

// What a shot, a missile or a bomb counts as when its list is asked for one more. All their classes have it as their
// second base: struct PlayerShotA : SimpleObject, ShotKind
struct ShotKind {
    static constexpr Address kType = 0x803987C8;
    be_s32 kind;
};
struct MissileKind {
    static constexpr Address kType = 0x803987C0;
    be_s32 kind;
};

// What a firer on the player's side has in the air, and the type of weapon that it fires now: its main shots, and its
// missiles. The player has such lists, and so has each option.
struct WeaponList : TaskNode {
    be_u32 type;
    GuestVector<Ptr<SimpleObject>> objects;

    void* destroy(s32 flag);

    void update();  // runs them, and deletes those that have finished
    u32 get_kind() { return type; }
    void set_kind(u32 type_) { type = type_; }
    void add(SimpleObject* object) { objects.push_back(object); }  // the list owns it from now on

protected:
    template<class Kind> u32 count(u32 kind);
};

// Most types come in pairs: a plain one, and the next number for a stronger one. For the limits both are the plain one.
struct ShotList : WeaponList {
    static constexpr Address kTable = 0x8023E9D8;

    void construct() { TaskNode::construct(kTable); }
    bool can_fire(u32 kind);  // whether one more shot of the kind may fly
};

struct MissileList : WeaponList {
    static constexpr Address kTable = 0x8023E9A8;

    void construct() { TaskNode::construct(kTable); }
    bool can_launch(u32 kind);
};
static_assert(sizeof(ShotList) == 32 && sizeof(MissileList) == 32);
