/*
 * Drives a tank that rolls on the floor or a ceiling and fires along its own upright axis.
 * construct() finds the surface, init() makes the models, and from then on act() runs each frame:
 * it checks for hits, picks a speed, works the gun and rolls. Most differences between floor and
 * ceiling come from angle and on_ceiling, which are set once. The gun's animations run in a list
 * of their own, and an empty list means that the gun is ready for its next step.
 */
#include "guest/stage_objects/terrain_cannon_enemy.h"

#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039BEA0}, kUnit{0x8039BEA8}, kModelScale{0x8039BEC4};
constexpr Constant<f32> kUpright{0x8039BEA0}, kUpsideDown{0x8039BEA4};  // angles
constexpr Constant<f32> kCentre{0x8039BEC0}, kCentreOnCeiling{0x8039BEBC};
constexpr Constant<f32> kStepBack{0x8039BEB8}, kLeftEnd{0x8039BEC8};

constexpr Constant<f32> kFastestLeft{0x8039BECC}, kFastestRight{0x8039BED0}, kAcceleration{0x8039BED4};
constexpr Constant<f32> kFront{0x8039BEBC}, kBack{0x8039BEC0};  // of the tracks
constexpr Constant<f32> kSlowDown{0x8039BEA8};

constexpr Constant<f32> kMuzzle{0x8039BED8}, kLoweringSpeed{0x8039BEDC};

constexpr Constant<Member> kInit{0x8023F668}, kAct{0x8023F674};

constexpr s32 kTracksAnimation = 22, kGunDownAnimation = 23, kGunUpAnimation = 24;
constexpr s32 kDrawKey = 16;
constexpr u32 kFarthestSurface = 64;

}  // namespace

GUEST_FUNCTION(8003A5E0, TerrainCannonEnemy::construct)
void TerrainCannonEnemy::construct(PlayStage* owner_, const Vec2& place, u8 on_ceiling_,
                                   const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    on_ceiling = on_ceiling_;
    gun_is_up = 0;
    fire_timer.init(-1, 96, 0);  // draws its chances all the same
    carries_item = record->carries_item();
    // Must be set before stand_on_surface(), which searches in the direction given by this angle.
    angle = on_ceiling ? kUpsideDown : kUpright;
    state_function = kInit;
    // The first value falls with the rank: 180 at rank 0, 140 at rank 10.
    fire_timer.init(180 - 4 * rank_level, 96, 0);
    stand_on_surface();
}

// Steps towards the surface until the terrain is touched, then backs off by a fixed distance. If
// nothing is met in 64 steps, the tank stays where the search ended.
void TerrainCannonEnemy::stand_on_surface() {
    Vec2 down = turned({kZero, kUnit}, angle);
    for ([[maybe_unused]] u32 i : times(kFarthestSurface)) {
        if (terrain_hit({0, 0})) {
            position -= down * std::abs(kStepBack);
            return;
        }
        position += down;
    }
}

GUEST_FUNCTION(8003A990, TerrainCannonEnemy::update)
void TerrainCannonEnemy::update() {
    update_base();
    // The scroll comes before the state, so the terrain tests in act() work with this frame's
    // position. The models are placed last; on the first call they exist only because init() has
    // just run.
    owner->apply_scroll(position);
    state_function.call(this);
    for (ModelInstance* model : {gun, tracks}) {
        model->set_position(position);
        model->set_palette(palette->current_palette());
    }
}

GUEST_FUNCTION(8003AA40, TerrainCannonEnemy::init)
void TerrainCannonEnemy::init() {
    gun = add_model({1, kGunDownAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    gun->set_rotation(angle);
    gun->set_flip(on_ceiling);
    tracks = add_model({1, kTracksAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    tracks->set_rotation(angle);
    // Tanks that carry an item get another palette cycle, which tells them from the rest.
    palette = create<PaletteCycle>(carries_item ? 32 : 0, kUnit);
    children.append(palette);
    gun_actions = create<LockedList>(0);
    children.append(gun_actions);
    state_function = kAct;
}

GUEST_FUNCTION(8003AC10, TerrainCannonEnemy::act)
void TerrainCannonEnemy::act() {
    // A hit or the left end closes the frame at once. After that the order counts: roll() uses the
    // velocity from choose_speed(), and the box is laid around the place that roll() reached.
    if (was_hit()) return shot_down({.points = 200, .drops_item = carries_item}, kSoundShooterLost);
    if (position.x < kLeftEnd) return finish();
    choose_speed();
    if (gun_actions->empty()) work_gun();
    roll();
    add_hit_boxes(turned_box({-16, -32, 16, 0}, angle) + floored(position), kUnit);
}

void TerrainCannonEnemy::choose_speed() {
    if (speed_frames <= 0) {
        // Gives 8 to 23 frames until the next choice. Meanwhile the velocity only moves gradually
        // towards the wanted speed.
        speed_frames = s32(random_generator->next_u32() % 16 + 8);
        wanted_speed = random_generator->next_float(kFastestLeft, kFastestRight);
    }
    --speed_frames;
    approach_float(velocity.x, wanted_speed, kAcceleration);
    // The tracks are turned over on a ceiling, so their animation needs the opposite sign there.
    tracks->set_speed(on_ceiling ? f32(velocity.x) : -velocity.x);
}

// The gun goes up when it is time to fire, and down after the shot.
void TerrainCannonEnemy::work_gun() {
    // gun_is_up is set as soon as the raising is queued, but act() comes back here only when the
    // list is empty. The shot therefore waits for the animation and 5 more frames. The fire timer
    // doesn't tick while the gun is moving or up.
    if (gun_is_up) {
        fire();
        gun_actions->append_all({wait(5), make_set_speed_action(gun, kLoweringSpeed), make_wait_anim_action(gun),
                                 make_play_anim_action(gun, kGunDownAnimation, kStopAtEnd, kUnit)});
        gun_is_up = 0;
    } else if (fire_timer.tick(nullptr, 0)) {
        gun_actions->append_all(
            {make_play_anim_action(gun, kGunUpAnimation, kStopAtEnd, kUnit), make_wait_anim_action(gun), wait(5)});
        gun_is_up = 1;
    }
}

void TerrainCannonEnemy::fire() {
    // The muzzle is turned with the tank, and the bullet gets the same angle, so the player's
    // place has no influence.
    Vec2 muzzle = position + turned({kZero, kMuzzle}, angle);
    owner->add_object(create<EnemyBullet>(owner, muzzle, 0, angle, bullet_speed_scaled(rank_level)));
}

// As far as there is ground under its front end, and no wall.
void TerrainCannonEnemy::roll() {
    // A copy, so that shortening the step leaves the velocity alone and the full step is tried
    // again next frame.
    be_f32 step = velocity.x;
    f32 end = position.x + (step > kZero ? kFront : kBack);
    // Two heights are probed, mirrored on a ceiling. With y = 100, a tank on the floor looks for
    // walls at 92 and for ground at 104; on a ceiling it uses 108 and 96.
    const s32 y = to_s32(position.y), body = y + (on_ceiling ? 8 : -8), surface = y + (on_ceiling ? -4 : 4);
    StageMap* map = owner->stage_map();
    while (step != kZero) {
        s32 x = to_s32(end + step);
        // The step is accepted only with no wall and with a surface to roll on. Otherwise it is
        // shortened and tried again, down to standing still.
        if (!map->hit_test({x, body}, 1) && map->hit_test({x, surface}, 1)) break;
        approach_float(step, kZero, kSlowDown);
    }
    position += {step, velocity.y};
}

GUEST_FUNCTION(8003A930, TerrainCannonEnemy::centre)
Vec2 TerrainCannonEnemy::centre() { return position + Vec2{kZero, on_ceiling ? kCentreOnCeiling : kCentre}; }

GUEST_FUNCTION(8003B6F0, SimpleObject::destroy)
GUEST_FUNCTION(8003B750, pair_static_init<0x8039A6E8, 0x8039BEBC, 0x8039BEA0>)
