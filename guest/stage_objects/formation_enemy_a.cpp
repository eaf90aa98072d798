/*
 * Flies one member of a formation along a fixed course and lets it fire on the way. Each update
 * calls the current state function and then puts the model where the member is; init runs once,
 * builds the model and hands over to fly. Flight follows heading alone: fly turns a vector of
 * length speed by it, while steer starts tweens that change it over several frames. A hit goes to
 * lose_formation_member together with the group, but leaving the field simply finishes the member.
 */
#include "guest/stage_objects/formation_enemy_a.h"

#include "guest/display/interpolation.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_objects/formation_member.h"
#include "guest/stage_play/play_stage.h"
#include "runtime/core/convert.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kInit{0x8023F748}, kFly{0x8023F754};

constexpr Constant<f32> kZero{0x8039BF18}, kUnit{0x8039BF20}, kMinusUnit{0x8039BF34};
constexpr Constant<f32> kModelScale{0x8039BF30}, kWeight{0x8039BF30};
constexpr Constant<f32> kMiddle{0x8039BF38};
constexpr Constant<f32> kSpeed{0x8039BF3C}, kRankDivisor{0x8039BF40};
constexpr Constant<f32> kFirstHeading{0x8039BF1C};

// It turns off at the first place and flies straight on for a while after that; at the second place it turns around.
constexpr Constant<f32> kTurnOffX{0x8039BF50}, kTurnAroundX{0x8039BF5C};
constexpr Constant<f32> kTurnOff{0x8039BF58}, kTurnAround{0x8039BF48};
constexpr Constant<f32> kTurnOffDistance{0x8039BF54}, kTurnAroundDistance{0x8039BF58}, kStraightDistance{0x8039BF44};

constexpr s32 kFlyAnimation = 12, kDrawKey = 16;
constexpr u32 kDistance = 38;  // between two of a line
constexpr u32 kPaletteShift = 4;

}  // namespace

// They hold their fire at the very beginning of the game.
GUEST_FUNCTION(8003BD80, FormationEnemyA::construct)
void FormationEnemyA::construct(PlayStage* owner_, FormationGroup* group_, const Vec2& place, s32 index) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    group = group_;
    heading = kFirstHeading;
    side = kZero;
    wait_frames = 0;
    fire_timer.init(-1, 96, 0);
    // Replaces the -1 of the line above, except in stage 1 at loop level 0. Higher ranks get a
    // smaller first value: rank 10 gives 140.
    if (owner->stage != 1 || owner->loop_level() != 0) fire_timer.init(180 - 4 * rank_level, 96, 0);

    palette = create<PaletteCycle>(0, kUnit);
    children.append(palette);
    palette->phase = f32(u32(index) * kPaletteShift);
    // Index 0 stays at the given place; index 3 starts 114 further right and so comes in later on
    // the same line.
    position.x += f32(u32(index) * kDistance);
    state_function = kInit;
}

GUEST_FUNCTION(8003BF00, FormationEnemyA::update)
void FormationEnemyA::update() {
    state_function.call(this);
    if (model) model->set_position(position);
}

GUEST_FUNCTION(8003BF70, FormationEnemyA::init)
void FormationEnemyA::init() {
    model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_speed(position.y > kMiddle ? kMinusUnit : kUnit);
    // Rank counts only at this moment. The speed then stays fixed, and steer and turn divide by
    // it, so it must not be 0.
    speed = kSpeed + f32(u32(rank_level)) / kRankDivisor;
    velocity = {-speed, kZero};
    set_weight(kWeight);
    state_function = kFly;
}

GUEST_FUNCTION(8003C0A0, FormationEnemyA::fly)
void FormationEnemyA::fly() {
    if (was_hit()) return lose_formation_member(this, group);
    if (has_left_field()) return finish();
    velocity = turned({kZero, -speed}, heading);
    position += velocity;
    // The wait holds back only the next turn; movement, fire and hit boxes go on.
    if (wait_frames == 0) steer();
    else --wait_frames;
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
    model->set_palette(palette->current_palette());
}

void FormationEnemyA::steer() {
    if (phase == kComing && position.x < kTurnOffX) {
        // Chosen once, by the half it flies in, and kept so that both later turns mirror
        // correctly.
        side = position.y > kMiddle ? kMinusUnit : kUnit;
        turn(-(kTurnOff * side), kTurnOffDistance);
        phase = kTurnedOff;
        wait_frames = to_u32(kStraightDistance / speed);
    } else if (phase == kTurnedOff) {
        // Undoes the first turn. The target counts from the heading at this moment, so the first
        // tween has to be over for the two to cancel out.
        turn(kTurnOff * side, kTurnOffDistance);
        phase = kStraightOn;
    } else if (phase == kStraightOn && position.x < kTurnAroundX) {
        turn(-(kTurnAround * side), kTurnAroundDistance);
        phase = kLeaving;
    }
}

// Along an arc of this length.
void FormationEnemyA::turn(f32 by, f32 distance) {
    // A fast member gets fewer frames, so the arc keeps its length: 40 at speed 4 takes 10 frames.
    // At least one frame is kept for distances shorter than one step.
    s32 frames = s32(std::max(1u, to_u32(distance / speed)));
    children.append(make_tween(&heading, heading + by, frames, kUnit));
}

GUEST_FUNCTION(8003C770, SimpleObject::destroy)
GUEST_FUNCTION(8003C7D0, pair_static_init<0x8039A6F8, 0x8039BF60, 0x8039BF18>)
