/*
 * Flies a bullet in a straight line and offers it to the hit list as an attack while it runs. The
 * constructor may finish it at once; otherwise the first flying update makes its model. Each later
 * update moves it, then tests the ground and the edge of the field. A shared count, raised in the
 * constructor and lowered in destroy, limits how many there are.
 */
#include "guest/object_framework/enemy_bullet.h"

#include "guest/data/game_params.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

constexpr Constant<f32> kZero{0x8039B8C0}, kUnit{0x8039B8C4}, kModelScale{0x8039B8D8}, kFieldMargin{0x8039B8DC};
constexpr Constant<Member> kFly{0x8023E2D8};

constexpr s32 kBulletAnimation = 74, kShootableAnimation = 76, kSparkAnimation = 54;
constexpr s32 kDrawKey = 7;
constexpr u32 kLetsBulletsPass = 0x10;  // of an object that acts as ground

GUEST_FUNCTION(8001CAF0, EnemyBullet::construct)
void EnemyBullet::construct(PlayStage* owner_, const Vec2& place, s32 variant_, f32 angle, f32 speed) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    variant = variant_;
    // The count goes up before anything is tested, because destroy lowers it for rejected bullets
    // too. With a limit of 10, the eleventh raises it to 11 and finishes.
    if (++enemy_bullet_count.get() > u32(game_params->bullet_limit) || place.x <= kZero ||
        owner->difficulty == kEasiestGame)
        return finish();

    shootable = owner->difficulty == kEasyGame;
    set_weight(kUnit);
    // Angle 0 points up, so the speed goes into negative y before turning.
    velocity = turned({kZero, -speed}, snapped_angle(angle));
    state_function = kFly;
}

GUEST_FUNCTION(8001CD90, EnemyBullet::destroy)
void* EnemyBullet::destroy(s32 flag) {
    --enemy_bullet_count.get();
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(8001CE00, EnemyBullet::update)
void EnemyBullet::update() {
    state_function.call(this);
    model->set_position(position);
    // A bullet that finished in this update must not hit anything more.
    if (state != kRunning) return;

    HitRecord record{this, kEnemySide, kAttack, Rect::around(floored(position), 6, 6), kUnit};
    hit_list->add(record);
    if (!shootable) return;
    // The same record goes in a second time as a target, so that a shootable bullet can be hit as
    // well as hit others.
    record.role = kTarget;
    hit_list->add(record);
}

GUEST_FUNCTION(8001CF80, EnemyBullet::state_fly)
void EnemyBullet::state_fly() {
    if (hit_partner || was_hit()) return finish();
    if (phase == kAppearing) appear();

    position += velocity;
    u32 ground = terrain_hit({0, 0});
    // One such object clears the whole result, whatever other bits are set: 0x11 becomes 0.
    if (ground & kLetsBulletsPass) ground = 0;
    // Sparks are for the ground only; leaving the field ends the bullet without any.
    if (ground) owner->spawn_effect(0, kSparkAnimation, position);
    if (ground || is_off_field({kFieldMargin, kFieldMargin})) finish();
}

void EnemyBullet::appear() {
    phase = kFlying;
    // A shootable bullet looks the same for both variants; the others use animation 74 or 75.
    s32 animation = shootable ? kShootableAnimation : kBulletAnimation + variant;
    model = add_model({0, animation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_tint_source(owner);
}

GUEST_FUNCTION(8001D1B0, pair_static_init<0x8039A638, 0x8039B8E0, 0x8039B8C0>)
