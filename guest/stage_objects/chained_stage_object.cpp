/*
 * Flies an object that circles after the player and, once given a target, follows a curve to that
 * option and carries it off. Two short states create the model and play its appearance, then the
 * free flight runs until it leaves the field or start switches to the snatch. Within both flights,
 * phase says how far things are. The command counts only in the free flight, and the creator
 * learns through node_done that a snatch is over.
 */
#include "guest/stage_objects/chained_stage_object.h"

#include "guest/display/model_instance_b.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/tree_object.h"
#include "guest/stage_objects/stage_script_target.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

constexpr Constant<f32> kZero{0x8039B988}, kUnit{0x8039B9A4}, kQuarterTurn{0x8039B98C};
constexpr Constant<f32> kWeight{0x8039B9A0}, kModelScale{0x8039B9A0}, kAttachmentDistance{0x8039B990};
constexpr Constant<Member> kSetup{0x8023E618}, kIntro{0x8023E624}, kPursue{0x8023E630}, kSnatch{0x8023E63C};

// The free flight
constexpr Constant<f32> kCruiseSpeed{0x8039B9A8}, kCruiseAcceleration{0x8039B9AC};
constexpr Constant<f32> kForward{0x8039B9B8}, kTurnRight{0x8039B9A8}, kTurnLeft{0x8039B9BC};
constexpr Constant<f32> kSmallestTurnStep{0x8039B9B0}, kLargestTurnStep{0x8039B9B4};
constexpr Constant<f32> kLeavingSpeed{0x8039B9C0}, kLeavingAcceleration{0x8039B9B4}, kFieldMargin{0x8039B9C4};

// The flight to an option
constexpr Constant<f32> kControlDistance{0x8039B9C8}, kCurveLength{0x8039B9CC}, kCurveWeight{0x8039B9A0};
constexpr Constant<f32> kCurveSpeed{0x8039B9D0}, kSmallestStep{0x8039B9D4}, kStepChange{0x8039B9D8};
constexpr Constant<f32> kLargestStep{0x8039B9DC}, kReach{0x8039B9E0};

constexpr s32 kAppearAnimation = 161, kLightAnimation = 160;
constexpr s32 kDrawKey = 10, kAttachmentKey = 16;
constexpr ImageRect kOptionImage{0, 224, 64, 16, 8, 8, 4, 0};

GUEST_FUNCTION(80021280, ChainedStageObject::construct)
void ChainedStageObject::construct(StageScriptTarget* creator_, PlayStage* owner_, const Vec2& place, f32 heading_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    creator = creator_;
    attachment = nullptr;
    owned = nullptr;
    heading = heading_;
    speed = turn_rate = kZero;
    wait_frames = 0;
    command = 0;
    state_function = kSetup;
}

GUEST_FUNCTION(80021360, ChainedStageObject::destroy)
void* ChainedStageObject::destroy(s32 flag) {
    delete_node(owned);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80021780, ChainedStageObject::start)
void ChainedStageObject::start(TreeObject* target_) {
    // This must come after state_setup has run, because the snatch does not create the model that
    // update uses. State and phase change together, so that the snatch begins with a fresh curve.
    target = target_;
    phase = kCurveStart;
    state_function = kSnatch;
}

GUEST_FUNCTION(80021770, ChainedStageObject::set_command)

GUEST_FUNCTION(80021400, ChainedStageObject::update)
void ChainedStageObject::update() {
    state_function.call(this);
    model->set_position(position);
    // The picture lies a quarter turn away from the heading, which is taken off here.
    model->set_rotation(heading - kQuarterTurn);
    if (attachment) attachment->set_position(position + turned({kZero, kAttachmentDistance}, heading));
}

GUEST_FUNCTION(80021600, ChainedStageObject::state_setup)
void ChainedStageObject::state_setup() {
    set_weight(kWeight);
    model = add_model({2, kAppearAnimation, kStopAtEnd, kUnit, kModelScale, kDrawKey});
    state_function = kIntro;
}

GUEST_FUNCTION(800216C0, ChainedStageObject::state_intro)
void ChainedStageObject::state_intro() {
    if (model->is_running()) return;
    model->play(kLightAnimation, kLoop, 0, kUnit);
    model->set_key(kDrawKey);
    delay_b = s32(random_generator->next_u32() % 60 + 300);
    state_function = kPursue;
}

GUEST_FUNCTION(800217B0, ChainedStageObject::state_pursue)
void ChainedStageObject::state_pursue() {
    position += turned({kZero, -speed}, heading);
    heading += turn_rate;
    // The wait holds back only the phases below. Position and heading have already moved on, so
    // the object keeps flying its present arc.
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    switch (phase) {
    case kSpeedingUp:
        if (approach_float(speed, kCruiseSpeed, kCruiseAcceleration)) phase = kCircling;
        // With the timer at 0, the first call of steer counts it to -1 and picks a turn step at
        // once.
        turn_timer = 0;
        delay_a = s32(random_generator->next_u32() % 120 + 240);
        return;
    case kCircling:
        if (command == 1) phase = kBreakingOff;
        // Any command but 0 and 1 leaves turn_rate as it is, and the object goes on in the same
        // arc.
        if (command == 0) steer();
        return;
    case kBreakingOff:
        // Without a turn rate the heading stays fixed, and it leaves in a straight line.
        turn_rate = kZero;
        phase = kLeaving;
        [[fallthrough]];
    case kLeaving:
        approach_float(speed, kLeavingSpeed, kLeavingAcceleration);
        if (is_off_field({kFieldMargin, kFieldMargin})) finish();
    }
}

// Turns more and more to the side where the player is, sometimes quickly and sometimes slowly.
void ChainedStageObject::steer() {
    if (--turn_timer <= 0) {
        // The new turn step holds for 10 to 49 frames.
        turn_timer = s32(random_generator->next_u32() % 40 + 10);
        turn_step = random_generator->next_float(kSmallestTurnStep, kLargestTurnStep);
    }
    Vec2 way = turned({kZero, kForward}, heading);
    Vec2 to_player = owner->player()->get_position() - position;
    // The sign of the cross product tells the side. With way (0, -1) and the player at (5, 0) from
    // here, it is 0 * 0 - (-1) * 5 = 5, so the player is on the right.
    bool player_on_right = way.x * to_player.y - way.y * to_player.x > kZero;
    approach_float(turn_rate, player_on_right ? kTurnRight : kTurnLeft, turn_step);
}

GUEST_FUNCTION(80021DA0, ChainedStageObject::state_snatch)
void ChainedStageObject::state_snatch() {
    switch (phase) {
    case kCurveStart: begin_curve(); [[fallthrough]];
    case kOnCurve:
        // The target is used only after it has been found in the chain. If it is gone, the creator
        // is told and the flight away starts in this same frame.
        if (target_is_there()) return follow_curve();
        done();
        [[fallthrough]];
    case kFlyingAway:
        approach_float(speed, kLeavingSpeed, kLeavingAcceleration);
        velocity = turned({kZero, -speed}, heading);
        position += velocity;
    }
}

void ChainedStageObject::begin_curve() {
    curve_start = position;
    // The control point lies on the line of the present heading, so the curve sets out along that
    // line.
    curve_control = position + turned({kZero, kControlDistance}, heading);
    curve_t = kZero;
    curve_length = kCurveLength;
    curve_step = kUnit;
    phase = kOnCurve;
}

// The player may have lost the option on the way.
bool ChainedStageObject::target_is_there() {
    // The target may no longer exist, so only its address is compared here.
    for (TreeObject* option : chain(owner->player()->option_chain))
        if (option == target) return true;
    return false;
}

// A curve that ends where the option is now. Its steps adapt, so that the speed stays about the same.
void ChainedStageObject::follow_curve() {
    Vec2 last_place = position;
    curve_t += curve_step;
    // A quadratic Bézier curve: halfway, at u = 0.5, start and target each weigh 0.25. Once
    // curve_t passes curve_length, u stays at 1 and the object sits on the option, wherever that
    // moves.
    f32 u = std::min(curve_t / curve_length, f32(kUnit)), w = kUnit - u;
    position = curve_start * w * w + curve_control * w * u * kCurveWeight + target->get_position() * u * u;

    f32 flown = length(position - last_place);
    // A frame that covered less than kCurveSpeed moves the step toward the largest, any other
    // toward the smallest. Even steps of u would not give an even speed, because the curve is not
    // equally fast along its length.
    approach_float(curve_step, flown < kCurveSpeed ? kLargestStep : kSmallestStep, kStepChange);
    heading = angle_of(position - last_place);
    if (length(position - target->centre()) < kReach) take_option(flown);
}

void ChainedStageObject::take_option(f32 flown) {
    attachment = create<ModelInstanceB>(kOptionImage);
    attachment->set_scale(kModelScale);
    attachment->set_key(kAttachmentKey);
    children.append(attachment);
    // The flight away starts with the speed of the last step on the curve, so there is no jerk at
    // the catch.
    speed = flown;
    // An option with a parent is cut off behind that parent. The first one has none, so the player
    // has to let go of the options instead.
    if (TreeObject* leader = target->parent()) leader->detach_after();
    else owner->player()->lose_options();
    done();
}

void ChainedStageObject::done() {
    // This is reached both after a catch and after the option was lost on the way, so the creator
    // is not left waiting.
    creator->node_done = 1;
    phase = kFlyingAway;
}
