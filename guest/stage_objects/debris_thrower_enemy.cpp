/*
 * Waits as a point without a picture that scrolls with the stage, then turns into a group of
 * flying parts in a single frame and ends.
 */
#include "guest/stage_objects/debris_thrower_enemy.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/enemy_part.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039C8B0}, kThrowX{0x8039C8B4}, kStartX{0x8039C8C8};
constexpr Constant<f32> kLeastAngle{0x8039C8B8}, kMostAngle{0x8039C8BC};
constexpr Constant<f32> kSlowest{0x8039C8C0}, kFastest{0x8039C8C4};

}  // namespace

GUEST_FUNCTION(80064620, DebrisThrowerEnemy::construct)
void DebrisThrowerEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    parts = s32(record->param_a);
    // Halved because throw_part spreads the parts to both sides of position.y: 100 gives -50 to
    // 50.
    half_height = record->param_b / 2;
}

GUEST_FUNCTION(800646B0, DebrisThrowerEnemy::update)
void DebrisThrowerEnemy::update() {
    owner->apply_scroll(position);
    // It throws when the scroll has carried it below kThrowX. Since finish follows directly, this
    // happens once, and with no parts it just ends.
    if (!(position.x < kThrowX)) return;
    for ([[maybe_unused]] u32 i : times(parts)) throw_part();
    finish();
}

void DebrisThrowerEnemy::throw_part() {
    // The random numbers are taken in the order angle, speed, delay, height; another order would
    // give other swarms from the same generator state.
    f32 angle = snapped_angle(random_generator->next_float(kLeastAngle, kMostAngle));
    f32 speed = random_generator->next_float(kSlowest, kFastest);
    // 0 to 7, so that parts made in the same frame don't all set out together.
    u32 delay = random_generator->next_u32() & 7;
    f32 dy = random_generator->next_float(f32(-half_height), f32(half_height));
    // The parts start at a fixed x, not at the thrower's own.
    Vec2 place{kStartX, position.y + dy};
    owner->add_object(create<EnemyPart>(owner, place, turned({speed, kZero}, angle), delay));
}

GUEST_FUNCTION(800652A0, SimpleObject::destroy)
GUEST_FUNCTION(80065300, SimpleObject::destroy)
GUEST_FUNCTION(80065360, pair_static_init<0x8039A7B8, 0x8039C900, 0x8039C8B0>)
