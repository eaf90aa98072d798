#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/simple_object.h"

// What a shot, a missile or a bomb counts as when its list is asked for one more. All their classes have it as their
// second base: struct PlayerShotA : SimpleObject, ShotKind
//
// The types are the weapons', and each shot counts as the weapon that is named after it. Most weapons come in pairs: a
// plain one, and the next number for a stronger one, which has the same limit.
struct ShotKind {
    static constexpr Address kType = 0x803987C8;

    // clang-format off
    enum Type : s32 {
        kForward,
        kDiagonal, kFastDiagonal,  // with one forward
        kThreeWays,                // forward, diagonal and backward
        kBackward, kFastBackward,  // with one forward
        kUpward, kFastUpward,      // with one forward
        kDownward, kFastDownward,  // with one upward
        kWave, kStrongWave,
        kBall, kLargeBall,
        kWall, kHighWall,          // of light
        kStrip, kGrowingStrip,     // of light, which rises; with a shot forward
        kBeam, kWideBeam,
        kTypes
    };
    // clang-format on

    be_s32 kind;
};
struct MissileKind {
    static constexpr Address kType = 0x803987C0;

    enum Type : s32 { kNone, kMissile, kBomb = 7, kBurstingMissile = 9, kTypes = 11 };  // up to 6: single, and in pairs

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
