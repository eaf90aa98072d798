/*
 * Drifts a pod across the field until a hit makes it burst into bullets. The first update builds
 * the model, and later ones either drift or, once hit_strength is no longer zero, burst. A burst
 * returns from update at once, so the field check, the model's position and the hit boxes are for
 * a pod that lives on.
 */
#include "guest/stage_objects/segment_enemy/segment_pod.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kZero{0x8039C2E0}, kUnit{0x8039C304}, kModelScale{0x8039C300}, kWeight{0x8039C304};
constexpr Constant<f32> kFieldMargin{0x8039C3F0};

constexpr Constant<f32> kDriftSpeed{0x8039C328}, kDriftStep{0x8039C368}, kLevellingStep{0x8039C40C};

constexpr Constant<f32> kAimingDistance{0x8039C408};  // squared
constexpr Constant<f32> kLeastError{0x8039C400}, kMostError{0x8039C404}, kFullTurn{0x8039C390};
constexpr Constant<f32> kBetweenBullets{0x8039C3D4};

constexpr s32 kAnimation = 100, kDrawKey = 16;
constexpr u32 kBullets = 3;

}  // namespace

void SegmentPod::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_) {
    StageObject::construct(owner_, place, velocity_);
    vtable = kTable;
    set_weight(kWeight);
}

GUEST_FUNCTION(80051320, SimpleObject::destroy)

GUEST_FUNCTION(8004F410, SegmentPod::update)
void SegmentPod::update() {
    update_base();
    // In this first update the pod neither drifts nor looks at hit_strength.
    if (!model) model = add_model({2, kAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    else if (hit_strength != kZero) return burst();
    else drift();
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    model->set_position(position);
    add_hit_boxes(Rect::around(floored(centre()), 16, 16), kUnit);
}

void SegmentPod::burst() {
    die_with_sound({.points = 100, .palette = kExplosionPalette});
    f32 heading = first_bullet_heading();
    for ([[maybe_unused]] u32 i : times(kBullets)) {
        // From a first heading h the bullets take h, h + kBetweenBullets and h + 2 *
        // kBetweenBullets, so an aimed burst fans out to one side of its first bullet.
        owner->add_object(create<EnemyBullet>(owner, position, 1, heading, bullet_speed_scaled(rank_level)));
        heading += kBetweenBullets;
    }
    finish();
}

// Near the player they are aimed.
f32 SegmentPod::first_bullet_heading() {
    Vec2 way = owner->player()->centre() - centre();
    // Squares are compared, which saves a root. Written this way round, a distance that is no
    // number also gets the random heading.
    if (!(dot(way, way) <= kAimingDistance)) return random_generator->next_float(kZero, kFullTurn);
    f32 error = random_generator->next_float(kLeastError, kMostError);
    return angle_to(owner->player()) + error;
}

void SegmentPod::drift() {
    // Whatever velocity the pod was let out with fades into a level drift.
    approach_float(velocity.x, kDriftSpeed, kDriftStep);
    approach_float(velocity.y, kZero, kLevellingStep);
    position += velocity;
}
