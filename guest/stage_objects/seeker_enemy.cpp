/*
 * Flies an enemy that dashes at the player, brakes, turns and dashes again until its dashes run
 * out. The first update runs init, which makes the model and the palette and hands over to fly.
 * From then on fly moves the enemy, measures the angle to the player, lets steer turn it and lets
 * manoeuvre choose the next phase. steer and manoeuvre share turn_frame and turn_frames, so their
 * order within a frame counts.
 */
#include "guest/stage_objects/seeker_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023F908}, kFly{0x8023F914};

constexpr Constant<f32> kZero{0x8039BFF0}, kUnit{0x8039C000};
constexpr Constant<f32> kModelScale{0x8039BFFC}, kWeight{0x8039BFFC};
constexpr Constant<f32> kFirstHeading{0x8039BFF4}, kModelAngle{0x8039BFF8};
constexpr Constant<f32> kExplosionY{0x8039C020};
constexpr Constant<f32> kAhead{0x8039C02C};  // the nose's direction

constexpr Constant<f32> kDashSpeed{0x8039C004}, kReturnSpeed{0x8039BFFC}, kSlowSpeed{0x8039C000},
    kFastSpeed{0x8039C000};
constexpr Constant<f32> kBrakeStep{0x8039C030}, kSpeedStep{0x8039C040};
constexpr Constant<f32> kAimed{0x8039C034}, kPassed{0x8039BFF8};  // angles between its nose and the player
constexpr Constant<f32> kMarginX{0x8039C038}, kMarginY{0x8039C03C};
constexpr Constant<f32> kFarAway{0x8039C044};

// A turn gathers speed up to its middle and slows down from there.
constexpr Constant<f32> kHalf{0x8039C008}, kTwice{0x8039BFFC}, kWhole{0x8039C000};
constexpr Constant<f64> kTurnExponent{0x8039C010};

constexpr s32 kTurnRight = 7, kTurnLeft = 6, kDashAnimation = 8;
constexpr s32 kDrawKey = 8;
constexpr u32 kItemPalette = 32;
constexpr u32 kAimingFrames = 12;  // the last of a turn, in which it can dash off

}  // namespace

// The record is read here and must not be null. model and palette get no value yet; init fills
// them in.
GUEST_FUNCTION(8003DD50, SeekerEnemy::construct)
void SeekerEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    heading = kFirstHeading;
    heading_rate = kZero;
    speed = kZero;
    unused_224 = kZero;
    wait_frames = 0;
    // Five passes bring this to 0, and the dash after them carries the enemy away.
    dashes_left = 5;
    turn_frame = turn_frames = 0;
    turn_start = kZero;
    carries_item = record->carries_item();
    state_function = kInit;
}

GUEST_FUNCTION(8003DE30, SeekerEnemy::update)
void SeekerEnemy::update() {
    update_base();
    // In the first update this call is init, so model and palette exist by the time the lines
    // below use them.
    state_function.call(this);
    model->set_position(position);
    model->set_rotation(heading + kModelAngle);
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(8003DED0, SeekerEnemy::init)
void SeekerEnemy::init() {
    model = add_model({1, kDashAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_rotation(heading);
    model->set_palette(carries_item ? palette_manager->convert(kItemPalette) : nullptr);
    palette = create<PaletteCycle>(carries_item ? kItemPalette : 0, kUnit);
    children.append(palette);
    set_weight(kWeight);
    speed = kDashSpeed;
    state_function = kFly;
}

// Turns by the angle to the side that the cross product names, in the frames that the turn has.
GUEST_FUNCTION(8003E020, SeekerEnemy::steer)
void SeekerEnemy::steer(f32 cross, f32 angle) {
    if (turn_frames == 0) return;
    ++turn_frame;
    // The target is worked out anew each frame from the present heading, so a turn follows a
    // player who moves. A cross of exactly 0 counts as the negative side.
    f32 target = heading + (cross > kZero ? angle : -angle);
    f32 middle = (turn_start + target) * kHalf;
    // With 60 frames, frame 15 gives t = 0.25: the power then drives the way from turn_start to
    // middle. Past the middle the same curve runs backwards from the target.
    f32 t = f32(f64(turn_frame) / f64(turn_frames));
    if (t < kHalf) heading = turn_start + (middle - turn_start) * f32(std::pow(f64(t * kTwice), kTurnExponent));
    else if (t == kHalf) heading = middle;
    else heading = target - (target - middle) * f32(std::pow(f64(kWhole - kTwice * (t - kHalf)), kTurnExponent));
    if (turn_frame >= turn_frames) turn_frames = 0;

    if (speed > kFastSpeed) show(kDashAnimation);
    else if (cross > kZero) show(kTurnRight);
    else if (cross < kZero) show(kTurnLeft);
}

void SeekerEnemy::show(s32 animation) {
    // Without this check the animation would be started and the dash sound played again in each
    // frame that asks for them.
    if (model->get_anim() == animation) return;
    model->play(animation, kLoop, 0, kUnit);
    if (animation == kDashAnimation) sound_interface->play_sound(kSoundDash);
}

// It moves twice a frame.
GUEST_FUNCTION(8003E210, SeekerEnemy::fly)
void SeekerEnemy::fly() {
    if (was_hit()) return shot_down({.points = 300, .offset = {kZero, kExplosionY}, .drops_item = carries_item});
    heading += heading_rate;
    velocity = turned({kZero, -speed}, heading);
    // The bearing below is taken after the first of two equal steps. steer changes heading but not
    // velocity, so the second step keeps the old course and the new heading tells in the next
    // frame.
    position += velocity;

    Vec2 nose = turned({kZero, kAhead}, heading);
    auto [angle, side] = bearing(this, nose, owner->player()->get_position() - position);
    steer(side, angle);
    if (wait_frames != 0) --wait_frames;
    else if (!manoeuvre(angle)) return finish();

    position += velocity;
    // Added after the second step, so that the boxes lie where update then puts the model.
    add_hit_boxes(Rect::around(floored(position), 16, 16), kUnit);
}

// -> whether it goes on.
bool SeekerEnemy::manoeuvre(f32 angle) {
    if (phase == kBrake) {
        approach_float(speed, kZero, kBrakeStep);
        // The comparison is exact, so approach_float has to land on 0. A dash can begin before its
        // turn is over, hence the wait for turn_frames as well.
        if (speed != kZero || turn_frames != 0) return true;
        turn_start = heading;
        turn_frame = 0;
        turn_frames = 60 - rank_level;
        phase = kTurn;
    } else if (phase == kTurn) {
        // With turn_frames at 60, the dash can start while turn_frame is 48 to 59. What is left of
        // the turn goes on during the dash.
        if (turn_frames - turn_frame <= kAimingFrames && angle < kAimed) phase = kDash;
    } else if (phase == kDash) {
        return dash(angle);
    } else if (phase == kSettle) {
        if (approach_float(speed, kSlowSpeed, kSpeedStep)) phase = kBrake;
    }
    return true;
}

bool SeekerEnemy::dash(f32 angle) {
    bool returns = dashes_left != 0 && is_off_field({kMarginX, kMarginY});
    approach_float(speed, returns ? kReturnSpeed : kDashSpeed, kSpeedStep);
    // With no dashes left the phase stays as it is. The false returned here makes fly finish the
    // enemy, once it is both off the field and far from the player.
    if (dashes_left == 0) return !(has_left_field() && length(owner->player()->get_position() - position) >= kFarAway);
    if (angle >= kPassed || unused_224 != kZero) {
        --dashes_left;
        phase = kSettle;
    }
    return true;
}

GUEST_FUNCTION(8003EA80, SimpleObject::destroy)
GUEST_FUNCTION(8003EAE0, pair_static_init<0x8039A718, 0x8039C048, 0x8039BFF0>)
