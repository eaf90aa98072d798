/*
 * Drives the attacks as a table of phases, one call per frame. phase_machine first lets has_ended
 * deal with hits and the countdown, then sits out wait_frames, and then runs the handler that the
 * table gives for phase. Handlers move the enemy, send children or beams, and go on by raising
 * phase or by setting it outright to loop. timer, volleys_left and velocity carry over from one
 * phase to the next, so each handler relies on what an earlier one left there.
 */
#include "guest/display/interpolation.h"
#include "guest/kernel/delegate.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/parts_enemy/interp_parts_child.h"
#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"
#include "guest/stage_objects/parts_enemy/part_model.h"
#include "guest/stage_objects/parts_enemy/parts_body_model.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr u32 kPhases = 24;
// The order of the phases lies in this table, not in the switch, whose cases are just the
// addresses it may hold.
constexpr Table<be_u32> kHandlers{0x8023CF90};  // by phase: which of the cases below it is

constexpr Constant<f32> kZero{0x8039B6C0}, kUnit{0x8039B6BC}, kModelScale{0x8039B6B8}, kBackwards{0x8039B6D8};
constexpr Constant<f32> kSlowest{0x8039B6F8}, kSpeedPerRank{0x8039B6FC};
constexpr Constant<f32> kLeastAcceleration{0x8039B700}, kAccelerationPerRank{0x8039B704};
constexpr Constant<f32> kDownAtFirst{0x8039B710}, kUpAtFirst{0x8039B714};

// The way in
constexpr Constant<f32> kOutsideX{0x8039B6C8}, kMiddleY{0x8039B6CC}, kFrontX{0x8039B708}, kEntryExponent{0x8039B70C};
constexpr Constant<Member> kDropShield{0x8023CF54};
constexpr Constant<Member> kRaiseShield{0x8023CF60}, kStartLeaveCountdown{0x8023CF6C};
constexpr Constant<Member> kRaiseShieldAgain{0x8023CF78}, kStartLeaveCountdownAgain{0x8023CF84};

// Volleys: where children come from in the enemy's picture
constexpr Global<ImageRect> kPicture{0x802D63D0};
constexpr Constant<f32> kOuterX{0x8039B718}, kOuterY{0x8039B71C}, kInnerX{0x8039B720}, kInnerY{0x8039B724};
constexpr Constant<f32> kRearX{0x8039B73C}, kRearY{0x8039B740}, kLastY{0x8039B744};
constexpr s32 kVolleys = 4, kVolleyPause = 10;

// Sweeps up and down between them
constexpr Constant<f32> kSweepStep{0x8039B728}, kRanksToUnit{0x8039B72C}, kSweepDown{0x8039B730}, kSweepUp{0x8039B734};
constexpr Constant<f32> kSweepBrake{0x8039B738};

// Beams
constexpr Constant<f32> kBeamX{0x8039B748}, kUpperBeamY{0x8039B74C}, kLowerBeamY{0x8039B750};
constexpr s32 kGatheringFrames = 60, kBurningFrames = 90;
constexpr Constant<f32> kOfPlayersSpeed{0x8039B754}, kLeastBounce{0x8039B758}, kMostBounce{0x8039B75C};
constexpr Constant<f64> kBounceBottom{0x8039B760}, kBounceTop{0x8039B768};
constexpr Constant<f32> kBounceStep{0x8039B770}, kBounceBrake{0x8039B774};

// Fans in a spiral
constexpr Constant<f32> kSpiralX{0x8039B778}, kSpiralExponent{0x8039B77C}, kSpiralUnit{0x8039B780};
constexpr Table<be_s32> kSpiralAngles{0x802305D0};
constexpr s32 kSpiralSteps = 24, kSpiralFans = 80;
constexpr s32 kWingsAnimation = 181;
constexpr Constant<f32> kFanX{0x8039B788}, kUpperFanY{0x8039B790}, kLowerFanY{0x8039B78C}, kFanSpeed{0x8039B794};
constexpr Constant<f32> kUpperFanStep{0x8039B788}, kLowerFanStep{0x8039B784};
constexpr Constant<Member> kInitFanChild{0x8023CFF0};

}  // namespace

GUEST_FUNCTION(80013B20, InterpPartsEnemy::phase_machine)
void InterpPartsEnemy::phase_machine() {
    // Comes before the wait, so the enemy can be beaten and its countdown runs even during a
    // pause.
    if (has_ended()) return;
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    // Keeps the table from being read out of bounds; the cast makes a negative phase fail the test
    // too.
    if (u32(phase) >= kPhases) return;
    switch (u32 handler = kHandlers[phase]) {
    case 0x80013E54: return enter();
    case 0x80014054: return pause_after(tweens->empty(), 10);  // it is in place

    case 0x8001407C: return aim();
    case 0x800140E4: return cruise();
    case 0x80014140: return first_volley();
    case 0x800142D0: return go_on_with(kAim);

    case 0x800142EC: return start_attack();
    case 0x800143EC: return aim_again();
    case 0x80014458: return sweep();
    case 0x800144E4: return second_volley();
    case 0x8001470C: return go_on_with(kAimAgain);

    case 0x80014728: return fire_beams();
    case 0x80014854: return bounce();
    case 0x800148D4:
        // Once the movement behind the beams has died down, the sweeps begin again.
        if (approach_float(velocity.y, kZero, kBounceBrake)) phase = kAimAgain;
        return;

    case 0x800148F8: return go_to_spiral();
    case 0x800149A4: return pause_after(!body->is_running(), 20);  // its wings are out
    case 0x800149CC: return spiral();
    case 0x80014A5C: return end_spiral();

    case 0x80014A7C: return;  // rests
    default: call_address<void, void*>(handler, this);
    }
}

void InterpPartsEnemy::pause_after(bool done, s32 frames) {
    if (!done) return;
    wait_frames = frames;
    ++phase;
}

void InterpPartsEnemy::go_on_with(s32 next) {
    // The timer is lowered before the test: set to 10, it lets the tenth call go on.
    if (--timer <= 0) phase = next;
}

// Within half a minute it has to be beaten.
void InterpPartsEnemy::enter() {
    position = {kOutsideX, kMiddleY};
    tweens->append(make_tween(&position, {kFrontX, kMiddleY}, 90, kEntryExponent, 0, 1));
    // The shield is down for the 1800 frames. With the 60 of the countdown, the enemy leaves 120 +
    // 1800 + 180 + 60 = 2160 frames after its entry.
    timelines->append(sequence({wait(120), call_later(this, kDropShield), wait(1800), call_later(this, kRaiseShield),
                                wait(180), call_later(this, kStartLeaveCountdown)}));
    ++phase;
}

// Towards the player's height, at first.
void InterpPartsEnemy::turn_to_player() {
    // The sign is what matters: cruise and sweep read the direction from it and speed up that way.
    // At equal height it goes up.
    velocity = {kZero, position.y < owner->player()->position.y ? kDownAtFirst : kUpAtFirst};
}

void InterpPartsEnemy::aim() {
    turn_to_player();
    // Whole division: rank 13 gives 20 - 2 = 18 frames.
    timer = 20 - rank_level / 6;
    // Raised before cruise is called, because cruise may raise it once more.
    ++phase;
    cruise();
}

f32 InterpPartsEnemy::acceleration() { return kLeastAcceleration + f32(u32(rank_level)) * kAccelerationPerRank; }

void InterpPartsEnemy::cruise() {
    f32 speed = kSlowest + f32(u32(rank_level)) * kSpeedPerRank;
    // The timer counts just the frames at full speed, since && skips it while the enemy is still
    // speeding up.
    if (approach_float(velocity.y, velocity.y > kZero ? speed : -speed, acceleration()) && --timer <= 0) ++phase;
    position += velocity;
}

void InterpPartsEnemy::first_volley() {
    position += velocity;
    // Keeps braking over several frames and fires when it stands still.
    if (!approach_float(velocity.y, kZero, acceleration())) return;
    sound_interface->play_sound(kSoundVolley);
    send_children({kOuterX, kOuterY}, 0);
    send_children({kInnerX, kInnerY}, 0);
    timer = kVolleyPause;
    ++phase;
}

// From a point of its picture and from the one opposite.
void InterpPartsEnemy::send_children(Vec2 point, u8 small) {
    // Turns a point of the picture into an offset from its pivot. With a pivot at (56, 48), the
    // point (20, 30) gives (-36, -18), and flipping y gives (-36, 18) for the second child.
    Vec2 offset = point - Vec2(Vec2i{kPicture->pivot_x, kPicture->pivot_y});
    for ([[maybe_unused]] u32 side : times(2u)) {
        owner->add_object(create<InterpPartsChild>(owner, position + offset * kModelScale, comes_back, small));
        offset.y = -offset.y;
    }
}

// From here on, it stays until it is beaten or leaves for good.
void InterpPartsEnemy::start_attack() {
    timelines->append(sequence(
        {wait(2400), call_later(this, kRaiseShieldAgain), wait(180), call_later(this, kStartLeaveCountdownAgain)}));
    // Has to be set before the call below, which raises it by one to reach the sweep.
    phase = kAimAgain;
    volleys_left = kVolleys;
    aim_again();
}

void InterpPartsEnemy::aim_again() {
    // From now on has_ended no longer withdraws the enemy: the next defeat or countdown is final.
    comes_back = 0;
    turn_to_player();
    // At rank 40 and above this is zero or less, and sweep then goes on at its first count.
    timer = 10 - rank_level / 4;
    ++phase;
}

void InterpPartsEnemy::sweep() {
    position += velocity;
    f32 step = kSweepStep + f32(u32(rank_level)) / kRanksToUnit;
    // The speed is adjusted even while beams burn, because that test comes first. The timer waits
    // for both full speed and the end of the beams.
    if (!approach_float(velocity.y, velocity.y > kZero ? kSweepDown : kSweepUp, step) || !beams->empty()) return;
    if (--timer <= 0) ++phase;
}

void InterpPartsEnemy::second_volley() {
    position += velocity;
    if (!approach_float(velocity.y, kZero, kSweepBrake)) return;
    // Starting from 4, the stops leave 3, 2, 1 and 0 and fire; the fifth leaves -1 and turns to
    // the beams, with the count refilled for the next round.
    --volleys_left;
    if (beams->empty()) {
        if (volleys_left < 0) {
            phase = kBeams;
            volleys_left = kVolleys;
            return;
        }
        sound_interface->play_sound(kSoundVolley);
        send_children({kInnerX, kInnerY}, 1);
        send_children({kRearX, kRearY}, 0);
        send_children({kRearX, kLastY}, 0);
    }
    timer = kVolleyPause;
    ++phase;
}

// It moves up and down behind them, the faster the player is.
void InterpPartsEnemy::fire_beams() {
    auto* upper = create<PartModel>(this, Vec2{kBeamX, kUpperBeamY}, kGatheringFrames, kBurningFrames);
    auto* lower = create<PartModel>(this, Vec2{kBeamX, kLowerBeamY}, kGatheringFrames, kBurningFrames);
    beams->append_all({lower, upper});
    PlayerObject* player = owner->player();
    // Sends it towards the player's side: y grows downwards, so a player below gives the positive
    // sign.
    f32 side = position.y < player->position.y ? kUnit : kBackwards;
    bounce_speed = kOfPlayersSpeed * (player->speed() * side);
    clamp_float(bounce_speed, kLeastBounce, kMostBounce);
    timer = 20 - rank_level / 4;
    ++phase;
}

void InterpPartsEnemy::bounce() {
    // Tests just the edge it is heading for. velocity follows bounce_speed in steps, so the enemy
    // overshoots; testing both edges would flip the speed again on each frame spent beyond one.
    if (bounce_speed > kZero ? position.y > kBounceBottom : position.y < kBounceTop) bounce_speed = -bounce_speed;
    approach_float(velocity.y, bounce_speed, kBounceStep);
    position += velocity;
    if (beams->empty()) ++phase;
}

void InterpPartsEnemy::go_to_spiral() {
    tweens->append(make_tween(&position, {kSpiralX, kMiddleY}, 30, kSpiralExponent, 0, 1));
    body->play(kWingsAnimation, kStopAtEnd, 0, kUnit);
    ++phase;
}

void InterpPartsEnemy::spiral() {
    ++timer;
    // The angles repeat after 24 fans: timer 30 takes entry 6. A negative timer gets angle zero,
    // as the unsigned cast would pick an unrelated entry.
    f32 angle = timer < 0 ? f32(kZero) : f32(kSpiralAngles[u32(timer) % kSpiralSteps]) * kSpiralUnit;
    // The last fan is still sent below, while the wings begin to fold.
    if (timer >= kSpiralFans) {
        body->set_speed(kBackwards);
        ++phase;
    }
    spawn_fans(angle);
    // phase_machine sits out these five frames, so the fans come on every sixth.
    wait_frames = 5;
}

GUEST_FUNCTION(80015570, InterpPartsEnemy::spawn_fans)
void InterpPartsEnemy::spawn_fans(f32 angle) {
    const struct { f32 y, step; } fans[] = {{kUpperFanY, kUpperFanStep}, {kLowerFanY, kLowerFanStep}};
    for (auto& fan : fans) {
        // Runs over -2, -1, 0 and 1, so a fan isn't centred on its angle: with a step of 10 and an
        // angle of 90 its children fly at 70, 80, 90 and 100.
        for (s32 child = -2; child < 2; ++child) {
            auto* sent = create<InterpPartsChild>(owner, position + Vec2{kFanX, fan.y}, comes_back, 0);
            // Replaces the leftward speed that construct gave, just as the next line replaces its
            // first state.
            sent->velocity = turned({kFanSpeed, kZero}, angle + f32(child) * fan.step);
            sent->state_function = kInitFanChild;
            owner->add_object(sent);
        }
    }
}

void InterpPartsEnemy::end_spiral() {
    // Waits until the wings, running backwards since the last fan, are folded.
    if (body->is_running()) return;
    timer = 15;
    phase = kPause;
}
