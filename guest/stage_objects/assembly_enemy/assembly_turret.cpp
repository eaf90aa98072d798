/*
 * Turns a gun in an assembly's column toward the player, by at most one step a frame, and fires
 * while its firing flag is set. The first state builds the model and the timer, then hands over
 * for good to the firing state. That state aims, limits the angle, picks the picture and fires in
 * this order, so a shot uses the angle just found.
 */
#include "guest/stage_objects/assembly_enemy/assembly_turret.h"

#include "guest/data/game_params.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kStart{0x80240AB4}, kFire{0x80240B94};
constexpr Constant<f32> kZero{0x8039C588}, kUp{0x8039C594}, kModelScale{0x8039C5CC};
constexpr Constant<f32> kFirstAngle{0x8039C5AC}, kTurnStep{0x8039C60C};
constexpr Constant<f32> kLowestAngle{0x8039C66C}, kHighestAngle{0x8039C668};
constexpr Constant<f32> kImageShift{0x8039C670}, kImageStep{0x8039C674}, kBarrel{0x8039C640};

constexpr s32 kKey = 16, kLongestPeriod = 100;
constexpr s32 kLastImage = 6;  // counted from it, the angles are negative

}  // namespace

void AssemblyTurret::construct(AssemblyLargeEnemy* assembly_, const Vec2& place_in_column) {
    StageObject::construct(assembly_->owner, place_in_column, {kZero, kZero});
    vtable = kTable;
    assembly = assembly_;
    angle = kFirstAngle;
    firing = 0;
    state_function = kStart;
}

GUEST_FUNCTION(8005C290, AssemblyTurret::update)
void AssemblyTurret::update() {
    update_base();
    state_function.call(this);
    model->set_position(centre());
}

GUEST_FUNCTION(8005C300, AssemblyTurret::world_position)
Vec2 AssemblyTurret::world_position() { return assembly->place_in_column(position); }

GUEST_FUNCTION(8005C3E0, AssemblyTurret::state_start)
void AssemblyTurret::state_start() {
    model = create<ModelInstanceB>(assembly_images[0]);
    model->set_scale(kModelScale);
    model->set_key(kKey);
    children.append(model);
    // The period shrinks by one for each four ranks: rank 40 gives 100 - 10 = 90.
    fire_timer.init(kLongestPeriod - owner->rank_level() / 4, 0, 0);
    state_function = kFire;
}

GUEST_FUNCTION(8005C4B0, AssemblyTurret::state_fire)
void AssemblyTurret::state_fire() {
    if (kTurnStep > kZero) aim();
    clamp_float(angle, kLowestAngle, kHighestAngle);
    f32 step = std::floor((kImageShift + angle) / kImageStep);
    // A step of -6 gives picture 0 and a step of -2 picture 4. The clamp above must keep the step
    // from falling below -6, or the index would wrap to a huge number.
    const ImageRect& image = assembly_images[u32(to_s32(step) + kLastImage)];
    model->set_source_origin({image.x, image.y});
    if (firing && !assembly->ending) fire(kImageStep * step);
}

void AssemblyTurret::aim() {
    Vec2 distance = owner->player()->get_position() - centre();
    auto [remaining, side] = bearing(this, turned({kZero, kUp}, angle), distance);
    // The last step is cut to what remains, so the barrel does not swing past the player.
    f32 step = remaining <= kTurnStep ? remaining : f32(kTurnStep);
    angle += side > kZero ? step : -step;
}

// A player who is close is spared.
void AssemblyTurret::fire(f32 shown_angle) {
    if (!fire_timer.tick(nullptr, 0)) return;
    Vec2 distance = owner->player()->centre() - centre();
    // Both sides are squares: a limit of 10000 spares a player up to 100 away.
    if (!(dot(distance, distance) > game_params->hold_fire_distance)) return;
    // The muzzle follows the angle of the picture, while the bullet flies along the exact one.
    Vec2 muzzle = centre() + turned({kZero, kBarrel}, shown_angle);
    owner->add_object(
        create<EnemyBullet>(owner, muzzle, call<vt::shot_variant>(), angle, bullet_speed_scaled(rank_level)));
}
