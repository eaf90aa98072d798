/*
 * Takes the enemy out to the left, past in the background to the right, and back to its place with
 * its hit points refilled. second_state blocks shots, runs the handler for the phase unless a wait
 * is on, and adds the velocity; handlers therefore set speeds and leave the moving to it. Flights
 * to a fixed place and fades go through tweens instead, and some phases wait for that list to
 * empty. fight_on hands control back to phase_machine.
 */
#include "guest/display/draw_actions.h"
#include "guest/display/interpolation.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"
#include "guest/stage_objects/parts_enemy/parts_body_model.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr u32 kPhases = 17;
constexpr Table<be_u32> kHandlers{0x8023D058};  // by phase: which of the cases below it is

constexpr Constant<f32> kZero{0x8039B6C0}, kUnit{0x8039B6BC}, kModelScale{0x8039B6B8};
constexpr Constant<f32> kFullHitPoints{0x8039B6C4}, kFirstHitPoints{0x8039B72C}, kRecovery{0x8039B7AC};
constexpr Constant<Member> kPhaseMachine{0x8023D008}, kHideHatch{0x8023CFFC};

// Backing off, then away to the left
constexpr Constant<f32> kBackSpeed{0x8039B780}, kBackStep{0x8039B798}, kAwaySpeed{0x8039B794}, kAwayStep{0x8039B774};
constexpr Constant<f32> kLeftEnd{0x8039B79C};

// To the right, small and far away
constexpr Constant<f32> kPassingHeight{0x8039B7A0}, kPassingSpeed{0x8039B6F8};
constexpr Constant<f32> kBrakingX{0x8039B7A0}, kRightEnd{0x8039B7A4};
constexpr Constant<f32> kMirrored{0x8039B6D8}, kFarScale{0x8039B6BC};

// Back in front of the player
constexpr Constant<f32> kOutsideX{0x8039B6C8}, kMiddleY{0x8039B6CC}, kFrontX{0x8039B708}, kReturnExponent{0x8039B7A8};

constexpr Constant<f32> kFadeExponent{0x8039B6B8}, kLongFadeExponent{0x8039B77C};
constexpr Rgba kHalfClear = 0xFFFFFF80, kClear = 0xFFFFFF00, kWhite = 0xFFFFFFFF, kHazy = 0xC0C0C0FF;

constexpr Text kSidesTexture{0x8023D014}, kBeamTexture{0x8023D038};
constexpr u32 kTextureSlot = 5;
constexpr s32 kGlow = 172, kBrakeGlow = 173, kThrust = 174;                 // animations of the engines' light
constexpr s32 kLeaveOpen = 178, kBrake = 179, kLeave = 180, kUnfold = 181;  // and of the body
constexpr s32 kReturnMusic = 15;

}  // namespace

GUEST_FUNCTION(800158C0, InterpPartsEnemy::second_state)
void InterpPartsEnemy::second_state() {
    // has_ended isn't asked in this state, so hits are cancelled here and the leave countdown
    // stands still.
    if (hit_strength != kZero) {
        hit_strength = kZero;
        sound_interface->play_sound(kSoundBlocked);
    }
    if (wait_frames != 0) --wait_frames;
    else next_return_phase();
    // Applies during waits as well, so a phase that wants a standstill has to zero the velocity.
    position += velocity;
}

void InterpPartsEnemy::next_return_phase() {
    if (u32(phase) >= kPhases) return;
    switch (u32 handler = kHandlers[phase]) {
    case 0x80015940: return close_up();
    case 0x800159DC: return start_engines();
    case 0x80015A5C: return back_off();
    case 0x80015AE4: return fly_away();
    case 0x80015BAC: return withdraw();
    case 0x80015C94:
        if (tweens->empty()) phase = kTurnRound;
        return;

    case 0x80015CE0: return turn_round();
    case 0x80015E08: return pass_by();
    case 0x80015E98: return leave_background();

    case 0x80015F94: return return_to_place();
    case 0x80016244: return put_out_engines();
    case 0x800162E0: return recover();
    case 0x800163D0: return fight_on();

    case 0x80016510: return;  // rests
    default: call_address<void, void*>(handler, this);
    }
}

void InterpPartsEnemy::close_up() {
    // A tween still moving the position would pull against the velocity used from here on.
    tweens->clear();
    raise_shield();
    if (hit_points == kZero) hatch->hide();  // nothing is left to guard
    has_withdrawn = 1;
    velocity = {kZero, kZero};
    // The texture for the engines is requested now, and start_engines shows them after these 60
    // frames.
    wait_frames = 60;
    owner->request_texture(kTextureSlot, kSidesTexture);
    ++phase;
}

void InterpPartsEnemy::start_engines() {
    for (ModelInstance* side : sides) side->show();
    play_sides(kGlow, kLoop);
    colour_sides(kHalfClear);
    ++phase;
}

void InterpPartsEnemy::back_off() {
    if (!approach_float(velocity.x, kBackSpeed, kBackStep)) return;
    // The speed reached is kept for these 45 frames, since second_state goes on adding it.
    wait_frames = 45;
    ++phase;
}

void InterpPartsEnemy::fly_away() {
    sound_interface->play_sound(kSoundThrust);
    play_sides(kThrust, kLoop);
    colour_sides(kHalfClear);
    // close_up hid the hatch if the enemy had been beaten. The choice of body animation depends on
    // that, so it is read before the hatch is hidden here.
    bool guarded = !hatch->is_hidden();
    if (guarded) hatch->hide();
    body->play(guarded ? kLeave : kLeaveOpen, kStopAtEnd, 0, kUnit);
    // Raised before withdraw is called, because that may raise it again in the same frame.
    ++phase;
    withdraw();
}

void InterpPartsEnemy::withdraw() {
    approach_float(velocity.x, kAwaySpeed, kAwayStep);
    if (!(position.x < kLeftEnd)) return;
    // One that left unbeaten loses its remaining points too, so both cases recover alike.
    hit_points = kZero;
    fade_sides(30, kFadeExponent);
    untouchable = 1;
    ++phase;
}

void InterpPartsEnemy::turn_round() {
    // Other keys for the time in the background; return_to_place puts the usual ones back.
    set_keys(30, 28, 29, 31);
    position = {kLeftEnd, kPassingHeight};
    body->set_scale(kMirrored, kFarScale);
    body->set_colour(kHazy);
    for (ModelInstance* side : sides) side->set_scale(kMirrored, kFarScale);
    // The fade in withdraw left the engines fully clear, so they need their colour again.
    colour_sides(kHalfClear);
    velocity = {kZero, kZero};
    wait_frames = 20;
    ++phase;
}

void InterpPartsEnemy::pass_by() {
    velocity = {kPassingSpeed, kZero};
    if (!(position.x > kBrakingX)) return;
    sound_interface->play_sound(kSoundPassingBy);
    body->play(kBrake, kStopAtEnd, 0, kUnit);
    // Played once, not looped, so leave_background can tell when the thrust is over.
    play_sides(kThrust, kStopAtEnd);
    ++phase;
}

void InterpPartsEnemy::leave_background() {
    constexpr s32 kBrakesOut = 11;
    if (body->get_frame() == kBrakesOut) body->set_speed(kZero);
    // Both sides play in step, so one speaks for both. After the switch the animation is no longer
    // kThrust, and this doesn't start it anew each frame.
    if (!sides[0]->is_running() && sides[0]->get_anim() == kThrust) play_sides(kBrakeGlow, kLoop);
    if (!(position.x > kRightEnd)) return;
    owner->change_music(kReturnMusic);
    fade_sides(30, kFadeExponent);
    wait_frames = 60;
    ++phase;
}

void InterpPartsEnemy::return_to_place() {
    untouchable = 0;
    hatch->show();
    set_keys(9, 8, 8, 10);
    body->set_scale(kModelScale, kModelScale);
    body->set_colour(kWhite);
    // Speed zero holds the first frame; recover plays the same animation for real.
    body->play(kUnfold, kStopAtEnd, 0, kZero);
    velocity = {kZero, kZero};
    wait_frames = 20;

    // Has to come before fade_sides, which starts from the current colour; from clear to clear
    // nothing would be seen.
    colour_sides(kHalfClear);
    play_sides(kGlow, kLoop);
    for (ModelInstance* side : sides) {
        side->set_scale(kModelScale);
        side->show();
    }
    // The fade takes 90 frames and the flight 60. Both are in tweens, so put_out_engines waits for
    // the longer one.
    fade_sides(90, kLongFadeExponent);
    Vec2Interp way({kOutsideX, kMiddleY}, {kFrontX, kMiddleY}, 60, kReturnExponent);
    tweens->append(create<InterpAction>(&position, way, 0));
    ++phase;
}

void InterpPartsEnemy::put_out_engines() {
    if (!tweens->empty()) return;
    // The engines draw from the texture slot that is given to the beams below, so they are hidden
    // first.
    for (ModelInstance* side : sides) side->hide();
    wait_frames = 10;
    owner->request_texture(kTextureSlot, kBeamTexture);
    hit_points = kFirstHitPoints;
    ++phase;
}

// Its plates grow again.
void InterpPartsEnemy::recover() {
    // The refill starts after the flight and goes up by one step per call until it is full.
    if (!tweens->empty() || !approach_float(hit_points, kFullHitPoints, kRecovery)) return;
    wait_frames = 140;
    body->play(kUnfold, kStopAtEnd, 0, kUnit);
    sound_interface->play_sound(kSoundRecovered);
    ++phase;
}

void InterpPartsEnemy::fight_on() {
    open_hatch(kHideHatch);
    has_returned = 1;
    // Changed together with the state function, because phase_machine numbers its phases
    // differently.
    phase = kSecondFight;
    state_function = kPhaseMachine;
}

void InterpPartsEnemy::play_sides(s32 animation, s32 mode) {
    for (ModelInstance* side : sides) side->play(animation, mode, 0, kUnit);
}

void InterpPartsEnemy::colour_sides(Rgba colour) {
    for (ModelInstance* side : sides) side->set_colour(colour);
}

void InterpPartsEnemy::fade_sides(s32 frames, f32 exponent) {
    // Runs through tweens, so a fade goes on during waits, and close_up's clearing would cut it
    // short.
    for (ModelInstance* side : sides)
        tweens->append(make_colour_tween(side, side->get_colour(), kClear, frames, exponent));
}
