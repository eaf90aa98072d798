#include "guest/player/weapon_lists.h"

#include "guest/kernel/runtime_library.h"

namespace {

constexpr Table<be_u32> kShotRules{0x8023E870};  // by plain type
constexpr u32 kShotTypes = 20;

u32 plain_shot(u32 type) {
    switch (type) {
    case 2:
    case 5:
    case 7:
    case 9:
    case 11:
    case 13:
    case 15: return type - 1;
    default: return type;
    }
}

u32 plain_missile(u32 type) { return type >= 2 && type <= 10 && type % 2 == 0 ? type - 1 : type; }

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
    if (own >= kShotTypes) return false;
    switch (kShotRules[own]) {
    case 0x800288B0: return kind == own && count<ShotKind>(kind) < 2;
    case 0x80028928: return (kind == 0 || kind == 1 || kind == 4) && count<ShotKind>(kind) == 0;
    case 0x80028998: return (kind == 6 || kind == 8) && count<ShotKind>(kind) == 0;
    case 0x80028A08: return (kind == 0 || kind == own) && count<ShotKind>(kind) == 0;
    case 0x80028A78: return kind == 18 && count<ShotKind>(kind) == 0;
    case 0x80028AE0:
        if (kind == 0) return count<ShotKind>(0) < 2;
        return (kind != 16 && kind != 17) || count<ShotKind>(16) + count<ShotKind>(17) == 0;
    default: return false;  // 0x80028C28
    }
}

GUEST_FUNCTION(800290F0, MissileList::can_launch)
bool MissileList::can_launch(u32 kind) {
    kind = plain_missile(kind);
    switch (u32 own = plain_missile(type)) {
    case 1:
    case 3:
    case 5: return kind == 1 && count<MissileKind>(kind) == 0;
    case 7:
    case 9: return kind != own || count<MissileKind>(kind) == 0;
    default: return false;
    }
}
