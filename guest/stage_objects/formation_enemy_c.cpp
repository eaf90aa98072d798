/*
 * Flies a member of a chain through a course of sharp turns, each begun when its x passes a limit.
 * After its wait, setup makes the model and picks the side, and act then moves it along heading,
 * fires and adds its hit boxes. FormationMember::update drives both states. Members share one path
 * and differ in their waits, with side mirroring the path for the other half of the field.
 */
#include "guest/stage_objects/formation_enemy_c.h"

#include "guest/kernel/delegate.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kSetup{0x8023F828}, kAct{0x8023F834};

constexpr Constant<f32> kZero{0x8039BF88}, kUnit{0x8039BF94}, kMinusUnit{0x8039BF9C};
constexpr Constant<f32> kModelScale{0x8039BF98}, kWeight{0x8039BF98};
constexpr Constant<f32> kMiddleY{0x8039BFA0}, kSpeed{0x8039BFA4};

// Its course: in from the start to the right, back and down or up, to the left, and out to the right.
constexpr Constant<f32> kStartX{0x8039BF90}, kToTheRight{0x8039BF8C};
constexpr Constant<f32> kTurnBackX{0x8039BFB4}, kTurnBack{0x8039BFB8};
constexpr Constant<f32> kTurnLeftX{0x8039BFBC}, kToTheLeft{0x8039BFC0};
constexpr Constant<f32> kTurnRightX{0x8039BFA0}, kTurnRight{0x8039BFC4};
constexpr Constant<f32> kLeaveX{0x8039BFC8};

constexpr s32 kFlyAnimation = 15, kDrawKey = 16;

}  // namespace

GUEST_FUNCTION(8003CE50, FormationEnemyC::construct)
void FormationEnemyC::construct(PlayStage* owner_, FormationGroup* group_, const Vec2& place, s32 index) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    group = group_;
    heading = kToTheRight;
    side = kZero;
    wait_frames = 0;
    fire_timer.init(-1, 96, 0);
    if (owner->stage != 0 || owner->loop_level() != 0) fire_timer.init(180 - 4 * rank_level, 96, 0);
    // Overrides the x of the given place; only its y counts.
    position.x = kStartX;
    // Index 3 waits 24 frames, so neighbours are as far apart as one flies in 8 frames.
    actions.append(wait(8 * index));
    state_function = kSetup;
}

GUEST_FUNCTION(8003D030, FormationEnemyC::setup)
void FormationEnemyC::setup() {
    model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(0, kUnit);
    children.append(palette);
    side = position.y > kMiddleY ? kMinusUnit : kUnit;
    speed = kSpeed;
    velocity = turned({kZero, -speed}, heading);
    set_weight(kWeight);
    state_function = kAct;
}

GUEST_FUNCTION(8003D290, FormationEnemyC::act)
void FormationEnemyC::act() {
    if (was_hit()) return lose_formation_member(this, group);
    if (has_left_field()) return finish();
    velocity = turned({kZero, -speed}, heading);
    position += velocity;
    // This comes after the move, so a new heading shows only in the next frame.
    if (wait_frames == 0) steer();
    else --wait_frames;
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

void FormationEnemyC::steer() {
    f32 x = position.x;
    // The heading is still kToTheRight here, so adding to it is enough. The later turns set it
    // outright.
    if (phase == kComing && x > kTurnBackX) heading += kTurnBack * side;
    else if (phase == kGoingBack && x < kTurnLeftX) heading = kToTheLeft;
    else if (phase == kGoingLeft && x < kTurnRightX) heading = kToTheRight + kTurnRight * side;
    else if (phase == kGoingRight && x > kLeaveX) heading = kToTheRight;
    else return;
    // Reached only when a turn was made, and relies on the phases being numbered in flight order.
    // In kLeaving no branch fits, so the phase stops there.
    ++phase;
}

GUEST_FUNCTION(8003D700, SimpleObject::destroy)
GUEST_FUNCTION(8003D760, pair_static_init<0x8039A708, 0x8039BFCC, 0x8039BF88>)
