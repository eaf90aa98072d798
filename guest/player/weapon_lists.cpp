/*
 * Keeps the shots and missiles in flight, ticks and deletes them, and limits how many may fly at
 * once. An upgraded type is mostly turned into its plain one first, so that both obey the same
 * rule, and then objects of the asked kind are counted. For shots, the address from kShotRules
 * picks the rule.
 */
#include "guest/player/weapon_lists.h"

#include "guest/kernel/runtime_library.h"

namespace {

constexpr Table<be_u32> kShotRules{0x8023E870};  // by plain type

// Each upgrade listed here is numbered one above its plain type. kWideBeam and kGrowingStrip are
// not listed and stay as they are.
u32 plain_shot(u32 type) {
    switch (type) {
    case ShotKind::kFastDiagonal:
    case ShotKind::kFastBackward:
    case ShotKind::kFastUpward:
    case ShotKind::kFastDownward:
    case ShotKind::kStrongWave:
    case ShotKind::kLargeBall:
    case ShotKind::kHighWall: return type - 1;
    default: return type;
    }
}

u32 plain_missile(u32 type) {
    // An even type is the upgrade of the odd one before it: 2 becomes 1. kNone and values from
    // kTypes on pass unchanged.
    return type != MissileKind::kNone && type < MissileKind::kTypes && type % 2 == 0 ? type - 1 : type;
}

}  // namespace

GUEST_FUNCTION(80028320, WeaponList::destroy)
GUEST_FUNCTION(80028D30, WeaponList::destroy)
void* WeaponList::destroy(s32 flag) {
    for (SimpleObject* object : objects) delete_node(object);
    objects.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(80028400, WeaponList::update)
GUEST_FUNCTION(80028C50, WeaponList::update)
void WeaponList::update() {
    for (u32 i = 0; i < objects.size(); irq_check()) {
        SimpleObject* object = objects[i];
        object->tick();
        if (object->state == kFinished) {
            delete_node(object);
            // The next object moves into place i, so i stays and that one gets its tick in this
            // pass.
            objects.erase(i);
        } else {
            ++i;
        }
    }
}

GUEST_FUNCTION(80024060, WeaponList::get_kind)
GUEST_FUNCTION(80024080, WeaponList::get_kind)

template<class Kind> u32 WeaponList::count(u32 kind) {
    u32 found = 0;
    for (SimpleObject* object : objects) {
        auto* part = cast<Kind>(object);
        found += part && u32(part->kind) == kind;
    }
    return found;
}

GUEST_FUNCTION(800287C0, ShotList::can_fire)
bool ShotList::can_fire(u32 kind) {
    u32 own = plain_shot(type);
    kind = plain_shot(kind);
    if (own >= ShotKind::kTypes) return false;
    switch (u32 rule = kShotRules[own]) {
    // Two of the own kind at a time: the third waits until one is gone.
    case 0x800288B0: return kind == own && count<ShotKind>(kind) < 2;
    case 0x80028928:
        return (kind == ShotKind::kForward || kind == ShotKind::kDiagonal || kind == ShotKind::kBackward) &&
               count<ShotKind>(kind) == 0;
    case 0x80028998: return (kind == ShotKind::kUpward || kind == ShotKind::kDownward) && count<ShotKind>(kind) == 0;
    case 0x80028A08: return (kind == ShotKind::kForward || kind == own) && count<ShotKind>(kind) == 0;
    case 0x80028A78: return kind == ShotKind::kBeam && count<ShotKind>(kind) == 0;
    case 0x80028AE0:
        // Two forward bullets, but one strip of either kind, may be out.
        if (kind == ShotKind::kForward) return count<ShotKind>(kind) < 2;
        return (kind != ShotKind::kStrip && kind != ShotKind::kGrowingStrip) ||
               count<ShotKind>(ShotKind::kStrip) + count<ShotKind>(ShotKind::kGrowingStrip) == 0;
    case 0x80028C28: return false;
    default: return call_address<bool, void*>(rule, this);
    }
}

GUEST_FUNCTION(800290F0, MissileList::can_launch)
bool MissileList::can_launch(u32 kind) {
    kind = plain_missile(kind);
    u32 own = plain_missile(type);
    if (own == MissileKind::kNone || own >= MissileKind::kTypes) return false;
    if (own < MissileKind::kBomb) return kind == MissileKind::kMissile && count<MissileKind>(kind) == 0;
    // Another kind passes uncounted; the own kind waits until none is left.
    return kind != own || count<MissileKind>(kind) == 0;
}
