/*
 * Runs a turret through a chain of states in state_function, one call per update. The first state
 * creates the model and chooses between coming out of the ground and attacking at once; the attack
 * then watches for the player, turns round or fires, until the turret is destroyed or has to
 * leave. phase and countdown are shared by the emerging and the attacking state, so both are set
 * anew in passing from one to the other. Muzzle, firing lane and ground blocks are computed from
 * position, angle, scale and the carrier, so a change to one of these moves them together.
 */
#include "guest/stage_objects/dual_state_solid_enemy.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/effect_burst.h"
#include "guest/stage_objects/part_carrier_object.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kInit{0x8023FE28};
constexpr Constant<Member> kEmerge{0x8023FE58}, kAttackAfterEmerging{0x8023FE7C}, kTurnBack{0x8023FE70};
constexpr Constant<Member> kAttack{0x8023FE64}, kLeave{0x8023FEB8};
constexpr Constant<Member> kIdle{0x8023FEAC}, kLeaveDestroyed{0x8023FEA0};

// Only compared with: records of one function are equal, so these stand for any state that runs it.
constexpr Constant<Member> kAnyAttack{0x8023FE88}, kAnyIdle{0x8023FE34};

constexpr Constant<f32> kZero{0x8039C1C8}, kUnit{0x8039C208};
constexpr Constant<f32> kHitPoints{0x8039C1CC}, kWeight{0x8039C208};
constexpr Constant<f32> kModelScale{0x8039C218};
constexpr Constant<f32> kLeftEnd{0x8039C200};
constexpr Constant<f32> kCentreX{0x8039C1D8}, kCentreY{0x8039C1DC};

// Its muzzle, and the lane in front of it
constexpr Constant<f32> kLow{0x8039C1D8}, kMiddle{0x8039C27C}, kAside{0x8039C280}, kArmLength{0x8039C1D8};
constexpr Table<be_f32> kAimAngles{0x80230730};  // by kind
constexpr Constant<f32> kQuarterTurn{0x8039C1E0}, kLaneSide{0x8039C1D8}, kArmLaneSide{0x8039C1F0};
constexpr Constant<f32> kAhead{0x8039C1F4}, kHalfLane{0x8039C1F8};

// Out of the ground and back
constexpr Constant<f32> kDepth{0x8039C1F8};
constexpr Constant<f32> kShakeLeast{0x8039C21C}, kShakeMost{0x8039C218};
constexpr Constant<f32> kDustLeft{0x8039C1D8}, kDustRight{0x8039C220};
constexpr Constant<f32> kHighest{0x8039C230}, kLowest{0x8039C234};
constexpr Constant<f32> kTurnShift{0x8039C22C};

// Kinds 0 to 2 give 117 to 119 for the first and 122 to 124 for the last. Turning has the single
// number 120, because kind 0 is the one kind that turns round.
constexpr s32 kOpenAnimation = 117, kTurnAnimation = 120, kWreckAnimation = 122;  // the first and last by kind
constexpr s32 kDrawKey = 16;
constexpr u32 kLongestAttack = 600;  // of those that emerge

// What of it acts as ground, by kind
struct BlockCount {
    be_u32 unused, count;
};
constexpr Table<BlockCount> kBlockCounts{0x8023FE40};
constexpr Table<SolidShooter::Block> kBlocks[] = {{0x80230740}, {0x80230770}, {0x80230790}};

// Six entries, 0 to 5; add_ground() holds later frames at the last one.
constexpr Table<SolidShooter::Stretch> kTurnStretches{0x802307D0};  // by frame
constexpr u32 kTurnFrames = 6;

}  // namespace

GUEST_FUNCTION(80044970, DualStateSolidEnemy::construct)
void DualStateSolidEnemy::construct(PlayStage* owner_, const Vec2& place, u32 kind_, const Vec2& scale_,
                                    PartCarrierObject* carrier_, u8 emerges_, f32 angle_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    countdown = 0;
    angle = angle_;
    open = 0;
    scale = scale_;
    kind = kind_;
    carrier = carrier_;
    emerges = emerges_;
    shake = {kZero, kZero};
    attack_frames = 0;
    hit_points = kHitPoints;
    state_function = kInit;
}

GUEST_FUNCTION(80045260, DualStateSolidEnemy::update)
void DualStateSolidEnemy::update() {
    update_base();
    if (position.x < kLeftEnd) return finish();
    // With a carrier the position is an offset from it, so scrolling it as well would make the
    // turret drift away from its carrier.
    if (!carrier) owner->apply_scroll(position);
    // The first call creates the model, so it has to come before the lines that place the model.
    state_function.call(this);
    model->set_rotation(angle + base_angle());
    model->set_position(carrier ? carrier->get_position() : position + shake);
    // A wreck that has gone idle no longer acts as ground. One that sinks back still does.
    if (state_function != kAnyIdle) add_ground();
}

GUEST_FUNCTION(80045B20, DualStateSolidEnemy::state_init)
void DualStateSolidEnemy::state_init() {
    model = add_model({2, kOpenAnimation + s32(kind), kStopAtEnd, kZero, kModelScale, kDrawKey});
    model->set_scale(scale * kModelScale);
    if (emerges) {
        // It starts lower along its own axis, not straight down, so a tilted turret comes out
        // along its tilt. shake_loose() takes it back the other way.
        position += turned({kZero, kDepth * scale.y}, angle);
        state_function = kEmerge;
    } else {
        state_function = kAttack;
    }
    set_weight(kWeight);
}

// First it waits; then it comes out of the ground, and a moment later it is ready.
GUEST_FUNCTION(80045DB0, DualStateSolidEnemy::state_emerge)
void DualStateSolidEnemy::state_emerge() {
    if (phase == kInGround) {
        actions.append(wait(60));
        countdown = 128;
        phase = kRising;
    } else if (phase == kRising) {
        // The test reads the value before the decrement: 128 down to 1 make 128 steps of scale.y
        // each, and the call that reads 0 ends the rise.
        if (countdown-- != 0) {
            shake_loose();
        } else {
            shake = {kZero, kZero};
            countdown = 30;
            phase = kRisen;
        }
        // This is tested after the step, so it also overrides a rise that has just ended in this
        // frame.
        if (is_called_back()) state_function = kTurnBack;
    } else if (phase == kRisen && countdown-- == 0) {
        // The test has left the countdown at -1. The attack counts down whatever is not 0, so
        // without this reset it would run on through the negative numbers and never get to
        // watch().
        countdown = 0;
        phase = kWatch;
        state_function = kAttackAfterEmerging;
    }
}

// The dust stays where the ground is.
void DualStateSolidEnemy::shake_loose() {
    // The countdown is already lowered here: at the first step it is 127, and 127 steps remain.
    // For an upright turret, position.y less those steps is therefore the same height in each
    // frame, and the dust is put there.
    position += turned({kZero, -scale.y}, angle);
    shake.x = random_generator->next_float(kShakeLeast, kShakeMost);
    shake.y = random_generator->next_float(kShakeLeast, kShakeMost);
    // Dust comes in about one frame of four. The two shake values are drawn before this, so the
    // shaking goes on in the others.
    if ((random_generator->next_u32() & 3) != 0) return;
    f32 x = position.x + random_generator->next_float(kDustLeft, kDustRight);
    owner->push_effect(make_dust(owner, {x, position.y - f32(countdown) * scale.y}));
}

// A SummonerLargeEnemy keeps them out as long as it likes.
bool DualStateSolidEnemy::is_called_back() { return !(owner->event_word & PlayStage::kSummonerLives); }

GUEST_FUNCTION(80046340, DualStateSolidEnemy::state_attack)
void DualStateSolidEnemy::state_attack() {
    if (is_destroyed()) return fall_apart();
    ++attack_frames;
    // Tested ahead of the countdown and the phases, so the 600th frame, or the call back, cuts a
    // volley short. The counter also runs for turrets that stay, but has no effect on them.
    if (emerges && state_function == kAnyAttack && (attack_frames >= kLongestAttack || is_called_back())) {
        state_function = kLeave;
        return;
    }
    // One countdown holds up all the phases: while it runs, the turret neither looks for the
    // player nor turns nor goes on with its volley.
    if (countdown != 0) --countdown;
    else if (phase == kWatch) watch();
    else if (phase == kTurning) turn_round();
    else run_volley({countdown, shots_left, open}, kOpenAnimation + s32(kind), muzzle());
    // It can be hit at the muzzle while it is open; closed, it offers no target here.
    if (open) add_target(muzzle());
}

// Those that emerge also look behind them.
void DualStateSolidEnemy::watch() {
    PlayerObject* player = owner->player();
    if (in_firing_line(player)) {
        phase = kOpen;
    } else if (kind == 0 && emerges) {
        // in_firing_line() mirrors its lane by scale.x, so a flipped sign makes it test the other
        // side: an offset of 10 becomes -10. The sign has to be restored before any return, or the
        // turret would face the wrong way without having turned.
        scale.x = -scale.x;
        bool is_behind = in_firing_line(player);
        scale.x = -scale.x;
        if (!is_behind) return;
        model->play(kTurnAnimation, kStopAtEnd, 0, kUnit);
        phase = kTurning;
    }
}

void DualStateSolidEnemy::turn_round() {
    // The turn animation stops at its end, and the real flip waits for that. Until then scale.x
    // still names the old side.
    if (model->is_running()) return;
    scale.x = -scale.x;
    model->set_scale(scale * kModelScale);
    model->play(kOpenAnimation, kStopAtEnd, 0, kZero);
    phase = kWatch;
    // scale.x is flipped by now, so the shift goes by the new side. Moving this line above the
    // flip would reverse it.
    position.x += kTurnShift * scale.x;
}

void DualStateSolidEnemy::fall_apart() {
    owner->push_effect(make_effect_burst(owner, muzzle()));
    // The carrier is told once, since each way out of here changes the state and the attack does
    // not run again.
    if (carrier) carrier->lose_part();
    if (emerges) {
        state_function = kLeaveDestroyed;
        return;
    }
    // After 15 frames an arm disappears, while a turret that stands alone stays as a wreck: kind 1
    // plays 123.
    TaskNode* end = carrier ? make_disable_action(model)
                            : make_play_anim_action(model, kWreckAnimation + s32(kind), kStopAtEnd, kUnit);
    children.append(sequence({wait(15), end}));
    state_function = kIdle;
}

// Back into the ground.
GUEST_FUNCTION(80047450, DualStateSolidEnemy::state_leave)
void DualStateSolidEnemy::state_leave() {
    // The opposite of the step in shake_loose(), at the same pace and along the same axis.
    position += turned({kZero, scale.y}, angle);
    if (position.y < kHighest || position.y >= kLowest) actions.append(finish_later(this));
    shake.x = random_generator->next_float(kShakeLeast, kShakeMost);
    shake.y = random_generator->next_float(kShakeLeast, kShakeMost);
}

GUEST_FUNCTION(80047440, DualStateSolidEnemy::state_idle)

GUEST_FUNCTION(80044A80, DualStateSolidEnemy::stands_alone)

Vec2 DualStateSolidEnemy::base() { return carrier ? carrier->get_position() : Vec2{kZero, kZero}; }
f32 DualStateSolidEnemy::base_angle() { return carrier ? f32(carrier->angle) : kZero; }

GUEST_FUNCTION(80044A90, DualStateSolidEnemy::centre)
Vec2 DualStateSolidEnemy::centre() {
    // The offset is turned first and scaled after, so a negative scale.x mirrors the turned
    // result. The plain angle is used here, not aiming_angle().
    return position + base() + scaled(turned({kCentreX, kCentreY}, angle + base_angle()), scale);
}

// Offsets are mirrored after they are turned, so a mirrored arm turns the other way.
f32 DualStateSolidEnemy::aiming_angle() {
    f32 turn = angle + base_angle();
    // For an offset along the axis the two reversals cancel: turned by -t and then mirrored, it
    // points where an unmirrored arm turned by t would point.
    return carrier && scale.x < kZero ? -turn : turn;
}

Vec2 DualStateSolidEnemy::muzzle() {
    const Vec2 offsets[] = {{kLow, kMiddle}, {kAside, kLow}, {kLow, kLow}};
    // The kind is the index, so it has to be 0, 1 or 2.
    Vec2 offset = offsets[kind];
    if (carrier) offset += {kZero, kArmLength};
    return (carrier ? carrier->get_position() : position) + scaled(turned(offset, aiming_angle()), scale);
}

GUEST_FUNCTION(80044C90, DualStateSolidEnemy::in_firing_line)
bool DualStateSolidEnemy::in_firing_line(SimpleObject* target) {
    f32 aim = aiming_angle() + kAimAngles[kind];
    Vec2 start = position + base();
    // For kinds 0 and 2 the lane starts to one side of the position, at a quarter turn from the
    // aim; for kind 1 it starts at the position itself. Start offset and direction are both
    // scaled, which is what lets watch() test the other side.
    if (kind != 1) start += scaled(turned({kZero, kind == 0 ? kLaneSide : kArmLaneSide}, aim + kQuarterTurn), scale);
    return is_in_lane(target->get_position(), start, scaled(turned({kZero, kAhead}, aim), scale), kHalfLane);
}

// While it turns round, the blocks move from one side to the other.
void DualStateSolidEnemy::add_ground() {
    Stretch stretch{kUnit, kZero};
    if (model->get_anim() == kTurnAnimation) {
        // The frame is cut to a whole number and held at 5, so frame 7 still reads the last entry
        // and not what lies behind the table.
        stretch = kTurnStretches[std::min(u32(model->get_frame()), kTurnFrames - 1)];
        // The shifts in the table are for an unmirrored turret, so a negative scale.x reverses
        // them.
        stretch.shift *= scale.x;
    }
    u32 count = kBlockCounts[kind].count;
    add_blocks(kBlocks[kind].begin(), count, position + base(), scale, angle + base_angle(), stretch);
}

GUEST_FUNCTION(8004A700, SimpleObject::destroy)
