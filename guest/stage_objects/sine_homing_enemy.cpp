/*
 * Flies an enemy along its heading and turns it towards the player by a limited angle each frame.
 * The first update builds the model; later ones check for a hit, then for leaving the field, and
 * then turn, move and add the hit box. Between frames heading keeps the exact angle, from which
 * the shown angle and the velocity are derived anew.
 */
#include "guest/stage_objects/sine_homing_enemy.h"

#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/display/model_instance_b.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kInit{0x8023FBB0}, kFly{0x8023FBBC};

constexpr Constant<f32> kZero{0x8039C110}, kModelScale{0x8039C118}, kWeight{0x8039C118};
constexpr Constant<f32> kFirstHeading{0x8039C114}, kModelAngle{0x8039C120};
constexpr Constant<f32> kExplosionDistance{0x8039C11C};
constexpr Constant<f32> kTurnRate{0x8039C12C}, kTiring{0x8039C130};  // degrees a frame, and how many less each frame
constexpr Constant<f32> kStrength{0x8039C12C};
constexpr Constant<f32> kAhead{0x8039C134}, kVelocity{0x8039C138};

constexpr u32 kFreshFrames = 300;
constexpr ImageRect kImage{1, 64, 0, 16, 16, 8, 8, 0};
constexpr s32 kDrawKey = 16;

}  // namespace

GUEST_FUNCTION(80040F40, SineHomingEnemy::construct)
void SineHomingEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    heading = kFirstHeading;
    age = 0;
    palette_step = 0;
    carries_item = record->carries_item();
    state_function = kInit;
}

GUEST_FUNCTION(80041000, SineHomingEnemy::update)
void SineHomingEnemy::update() {
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(80041060, SineHomingEnemy::init)
void SineHomingEnemy::init() {
    model = create<ModelInstanceB>(kImage);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    model->set_rotation(heading);
    model->set_palette(carries_item ? palette_manager->convert(first_palette()) : nullptr);
    children.append(model);
    set_weight(kWeight);
    state_function = kFly;
}

// The palette step is added to this in fly, so the numbers count from 32 with an item and from 0
// without.
s32 SineHomingEnemy::first_palette() { return carries_item ? 32 : 0; }

GUEST_FUNCTION(80041170, SineHomingEnemy::fly)
void SineHomingEnemy::fly() {
    if (was_hit()) {
        Vec2 offset = turned({kZero, kExplosionDistance}, heading);
        return shot_down({.points = 200, .offset = offset, .drops_item = carries_item});
    }
    if (has_left_field()) return finish();
    turn_to_player();
    // The snapped angle isn't written back to heading, or turns too small to reach the next step
    // would be lost. The velocity uses it too, so the enemy flies the way it is drawn.
    f32 shown = game_params->snapped_angles ? snapped_angle(heading) : f32(heading);
    model->set_rotation(kModelAngle + shown);
    velocity = turned({kZero, kVelocity}, shown);
    position += velocity;
    Vec2i place{to_s32(position.x), to_s32(position.y)};  // not floored
    add_hit_boxes(Rect::around(place, 16, 16), kStrength);
    model->set_palette(palette_manager->convert(first_palette() + next_palette_step(palette_step)));
}

void SineHomingEnemy::turn_to_player() {
    f32 rate = kTurnRate;
    // Up to an age of 300 it turns at the full rate; at 310 the rate is 10 * kTiring lower. Once
    // nothing is left of it the enemy flies straight on for good, as age only grows.
    if (++age > kFreshFrames) rate -= f32(age - kFreshFrames) * kTiring;
    if (!(rate > kZero)) return;
    Vec2 to_player = owner->player()->get_position() - position;
    auto [angle, side] = bearing(this, turned({kZero, kAhead}, heading), to_player);
    // A smaller angle is turned exactly, so the heading doesn't swing past the player. If angle is
    // no number the test fails and the full rate stays.
    if (angle <= rate) rate = angle;  // in old recordings it can be no number
    // A side of exactly zero turns the negative way. If the angle is 0 as well, this changes
    // nothing.
    heading += side > kZero ? rate : -rate;
}

GUEST_FUNCTION(80041820, SimpleObject::destroy)
GUEST_FUNCTION(80041880, pair_static_init<0x8039A730, 0x8039C148, 0x8039C110>)
