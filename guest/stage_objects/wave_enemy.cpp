/*
 * Each frame the enemy's place is scrolled with the stage, the current state function acts on it,
 * and the model takes over the result. Setup comes first and picks the way in: where the map's hit
 * test finds something at the start, the enemy has to emerge before it flies, otherwise it flies
 * at once. Flight moves it by speed and heading, handles hits and adds the hit boxes. The emerging
 * and flight states share one phase field and read its numbers differently, so it has to be reset
 * between them.
 */
#include "guest/stage_objects/wave_enemy.h"

#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr Constant<Member> kSetup{0x802410D0}, kEmerge{0x802410DC}, kFlight{0x802410E8}, kFlightFromGround{0x802410F4};

constexpr Constant<f32> kZero{0x8039C698}, kUnit{0x8039C6A8};
// One address serves all three, so scale, weight and turn step can't be changed apart. kUp and
// kZero share another.
constexpr Constant<f32> kModelScale{0x8039C69C}, kWeight{0x8039C69C}, kTurnStep{0x8039C69C};
constexpr Constant<f32> kFirstHeading{0x8039C6A0}, kSpeed{0x8039C6A4};
constexpr Constant<f32> kEmergeX{0x8039C6AC}, kMiddleY{0x8039C6B0};
constexpr Constant<f32> kUp{0x8039C698}, kDown{0x8039C6B4};
constexpr Constant<f32> kRise{0x8039C6C4}, kFall{0x8039C6C8};
constexpr Constant<f32> kLevel{0x8039C6CC};  // distance in height at which it begins to turn

constexpr s32 kFlyAnimation = 150, kRiseAnimation = 149, kFallAnimation = 151;
constexpr s32 kDrawKey = 16, kEmergingKey = 7;

}  // namespace

GUEST_FUNCTION(8005D660, WaveEnemy::construct)
void WaveEnemy::construct(PlayStage* owner_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    state_function = kSetup;
}

GUEST_FUNCTION(8005D6F0, WaveEnemy::update)
void WaveEnemy::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(8005D760, WaveEnemy::state_setup)
void WaveEnemy::state_setup() {
    // This state has to make the model at once: update() uses it right after the state function
    // returns.
    model = create<ModelInstance>(2);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    children.append(model);
    // This way out sets neither heading nor speed. leave_ground() does that later.
    if (owner->stage_map()->hit_test(floored(position), 1) != 0) {
        state_function = kEmerge;
        return;
    }
    heading = kFirstHeading;
    speed = kSpeed;
    start_flying(kFlight);
}

void WaveEnemy::start_flying(const Member& flight) {
    model->play(kFlyAnimation, kLoop, 0, kUnit);
    set_weight(kWeight);
    state_function = flight;
}

GUEST_FUNCTION(8005D8F0, WaveEnemy::state_emerge)
void WaveEnemy::state_emerge() {
    if (phase == kInGround && position.x <= kEmergeX) {
        leave_ground();
    } else if (phase == kComingOut && !model->is_running()) {
        model->set_key(kDrawKey);
        // Height counts downward, so the lower half is moved up and the upper half down before
        // flight starts from there.
        if (position.y >= kMiddleY) position.y -= kRise;
        else position.y += kFall;
        start_flying(kFlightFromGround);
        // kComingOut and kTurning are both 1. Without this reset the flight would begin with its
        // turn.
        phase = kStraightOn;
    }
}

// Out of the floor it rises, out of the ceiling it comes down.
void WaveEnemy::leave_ground() {
    bool rises = position.y >= kMiddleY;
    model->set_key(kEmergingKey);
    speed = kSpeed;
    sound_interface->play_sound(kSoundEmerge);
    model->play(rises ? kRiseAnimation : kFallAnimation, kStopAtEnd, 0, kUnit);
    heading = rises ? kUp : kDown;
    velocity = turned({kZero, -speed}, heading);
    phase = kComingOut;
}

GUEST_FUNCTION(8005DBD0, WaveEnemy::state_flight)
void WaveEnemy::state_flight() {
    if (was_hit()) {
        bool destroyed = take_damage(hit_strength);
        // Cleared so that the next frame doesn't count the same damage again.
        hit_strength = kZero;
        if (destroyed) return shot_down({.points = 300});
    }
    if (has_left_field()) return finish();
    // Taken from the heading before steer() changes it, so a turn shows in the movement one frame
    // later.
    velocity = turned({kZero, -speed}, heading);
    steer();
    position += velocity;
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

void WaveEnemy::steer() {
    if (phase == kStraightOn) {
        f32 distance = std::abs(owner->player()->get_position().y - position.y);
        if (distance <= kLevel) phase = kTurning;
    } else if (phase == kTurning) {
        // Upward flight has a negative velocity.y and lowers the heading, downward flight raises
        // it. Once the path tips past level the sign changes and the next step goes back, which
        // keeps the flight about level.
        heading += velocity.y > kZero ? kTurnStep : -kTurnStep;
    }
}

GUEST_FUNCTION(8005DFA0, SimpleObject::destroy)
GUEST_FUNCTION(8005E000, pair_static_init<0x8039A788, 0x8039C6C8, 0x8039C698>)
