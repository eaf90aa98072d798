/*
 * Runs the fight as a table of phases, in which the core fires from its socket, then flies about
 * and summons turrets, then returns and starts again. state_fight() handles hits first, then
 * either counts down wait_frames or runs one phase. The phases hand over through phase, steps_left
 * and wait_frames, while longer motions go on by themselves in moves. The fight ends through
 * fall_apart(), either by a destroying hit or after the fourth flight.
 */
#include "guest/data/palette_manager.h"
#include "guest/display/draw_actions.h"
#include "guest/display/interpolation.h"
#include "guest/display/model_instance.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/dual_state_solid_enemy.h"
#include "guest/stage_objects/launched_part.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"
#include "guest/stage_objects/summoner_enemy/summoner_large_enemy.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr u32 kPhases = 20;
// Since many phases go on with ++phase, the order of this table is the order of the fight.
constexpr Table<be_u32> kHandlers{0x802405A4};  // by phase: which of the cases below it is

constexpr Constant<Member> kDestroyed{0x8024058C}, kDestroyedByItself{0x80240598};
constexpr Constant<f32> kZero{0x8039C468}, kUnit{0x8039C4C4}, kModelScale{0x8039C494};
constexpr u32 kPoints = 5000;

// Hits
constexpr Constant<f32> kAnyAngle{0x8039C474}, kLeastShake{0x8039C4C4}, kMostShake{0x8039C4EC}, kShakeLoss{0x8039C4BC};
constexpr Constant<f32> kPercent{0x8039C500};

// Volleys
constexpr Constant<f32> kCoreCentre{0x8039C4D8};  // in its picture
constexpr Constant<f32> kFirstShotSpeed{0x8039C504}, kShotSpeedStep{0x8039C508}, kUpwards{0x8039C510};
constexpr Constant<f32> kLeastSpread{0x8039C50C}, kMostSpread{0x8039C4E8};
constexpr s32 kGlowFrames = 20;
constexpr Rgba kBlack = 0x000000FF, kWhite = 0xFFFFFFFF;

// Flights
constexpr Constant<f32> kQuarterTurn{0x8039C47C}, kLeastAngle{0x8039C518}, kMostAngle{0x8039C51C};
constexpr Constant<f32> kFirstSpeed{0x8039C520}, kSpeed{0x8039C4EC}, kSpeedStep{0x8039C498};
constexpr Constant<f32> kBraking{0x8039C514};
constexpr Constant<f32> kNose{0x8039C4CC}, kLeftEdge{0x8039C528}, kUpperEdge{0x8039C468};
constexpr Constant<f64> kRightEdge{0x8039C550}, kLowerEdge{0x8039C558};
constexpr s32 kOutsideKey = 16, kInsideKey = 31;
constexpr u32 kFlights = 4;

// What it summons
constexpr Constant<f32> kMiddleY{0x8039C470}, kCeiling{0x8039C528}, kFloor{0x8039C52C}, kHanging{0x8039C530};
constexpr Constant<f32> kUpright{0x8039C468};
constexpr Constant<f32> kBounceShake{0x8039C4C8}, kBounceShakeDecay{0x8039C524};

DrawCommand* picture(ModelInstanceB* sprite) { return &sprite->command; }

}  // namespace

GUEST_FUNCTION(800555F0, picture)

GUEST_FUNCTION(80054870, SummonerLargeEnemy::state_fight)
void SummonerLargeEnemy::state_fight() {
    // Hits count during waits too. A destroying hit returns at once, so that no phase can run
    // after fall_apart() has changed the state.
    if (was_hit() && take_core_hit()) {
        owner->add_score(0, kPoints);
        return fall_apart(kDestroyed);
    }
    show_damage();
    if (wait_frames != 0) --wait_frames;
    else run_phase();
}

// -> whether that destroys it
bool SummonerLargeEnemy::take_core_hit() {
    // The result is kept until the end, so that the last hit also gets its shake and sparkle.
    bool destroyed = take_hit();
    shake_body();
    Vec2 offset = random_place_on_body() * kModelScale;
    owner->push_effect(make_light(kSparkle, body->get_position() + offset));
    return destroyed;
}

void SummonerLargeEnemy::shake_body() {
    // A new hit replaces the shaking that is still under way instead of queueing behind it. The
    // upper limit of the distance shrinks with each of the six steps, so the shaking dies down.
    shakes->clear();
    for (s32 i = 0; i < 6; ++i) {
        f32 angle = random_generator->next_float(kZero, kAnyAngle);
        f32 distance = random_generator->next_float(kLeastShake, kMostShake - f32(i) * kShakeLoss);
        shakes->append_all({make_tween(&shake, turned({kZero, distance}, angle), 1, kUnit), wait(1)});
    }
}

void SummonerLargeEnemy::show_damage() {
    // Multiplying by the floating-point kPercent first keeps the division from being one of
    // integers. A health of 61 still shows the first picture, 60 and 31 the second, 30 the third.
    s32 health = to_s32(kPercent * hit_points / first_hit_points);
    const ImageRect& image = kSummonerImages[kBodyImage + (health > 60 ? 0 : health > 30 ? 1 : 2)];
    body->set_texture(image.texture);
    body->set_source_origin({image.x, image.y});
}

void SummonerLargeEnemy::run_phase() {
    // The cast also turns a negative phase into a large number, so it does nothing instead of
    // reading before the table.
    if (u32(phase) >= kPhases) return;
    switch (u32 handler = kHandlers[phase]) {
    case 0x80054C68: return settle();

    case 0x80054C94: return light_up();
    case 0x80054D5C: return fire_at_player();
    case 0x80054E6C:
        // Loading the counter takes a frame of its own here, whereas the case that loads 60 goes
        // straight on into fly_on().
        steps_left = 30;
        ++phase;
        return;
    case 0x80054E80: return fire_around_player();

    case 0x80054FFC: return open_socket();
    case 0x80055050: return set_out();
    case 0x80055138: return gather_speed();
    case 0x8005519C: return fly();
    case 0x80055374:
        steps_left = 60;
        ++phase;
        [[fallthrough]];
    case 0x80055384: return fly_on();
    case 0x80055410: return slow_down();
    case 0x80055518: return return_to_head();

    case 0x80055570: return fall_apart(kDestroyedByItself);

    case 0x800555AC: return;  // rests
    // An entry without a case above is called at its address, with this object as the argument.
    default: call_address<void, void*>(handler, this);
    }
}

// From now on the picture of the core is drawn around its position.
void SummonerLargeEnemy::settle() {
    position = home;
    picture(core)->pivot.y = kCoreCentre;
    phase = kFire;
}

void SummonerLargeEnemy::light_up() {
    glow->show();
    core->set_palette(palette_manager->convert(kCoreColours));
    moves->append(make_colour_tween(glow, kBlack, kWhite, kGlowFrames, kUnit));
    sound_interface->play_sound(kSoundCoreGlows);
    // These values are for the volley that follows: a pause of 60 frames, then 15 shots, starting
    // again from the first speed.
    wait_frames = 60;
    steps_left = 15;
    shot_speed = kFirstShotSpeed;
    ++phase;
}

// Each shot is faster than the one before.
void SummonerLargeEnemy::fire_at_player() {
    // The counter is tested before it is lowered, so 15 gives 15 shots and the 16th call moves on.
    // It has then gone past zero, and a later phase must load it before counting.
    if (steps_left-- == 0) {
        wait_frames = 45;
        phase = kFireAround;
        return;
    }
    launch(turned({kZero, -shot_speed}, angle_to(owner->player())));
    // Three frames of waiting and one for the shot itself: the shots come every fourth frame.
    wait_frames = 3;
    shot_speed += kShotSpeedStep;
}

void SummonerLargeEnemy::fire_around_player() {
    if (steps_left-- == 0) {
        wait_frames = 20;
        core->set_palette(nullptr);
        // Starts from the colour the glow has now. The wait of 20 frames is as long as the fade,
        // so it can reach black before the next phase runs.
        moves->append(make_colour_tween(glow, glow->get_colour(), kBlack, kGlowFrames, kUnit));
        ++phase;
        return;
    }
    f32 spread = random_generator->next_float(kLeastSpread, kMostSpread);
    launch(turned({kZero, kUpwards}, angle_to(owner->player()) + spread));
    wait_frames = 10;
}

void SummonerLargeEnemy::launch(const Vec2& shot_velocity) {
    sound_interface->play_sound(kSoundCoreFires);
    owner->add_object(create<LaunchedPart>(owner, centre(), shot_velocity, nullptr));
}

void SummonerLargeEnemy::open_socket() {
    spawn_sparkles();
    // return_to_head() takes back the socket and the key; the glow stays hidden until light_up()
    // shows it.
    socket->hide();
    core->set_key(kOutsideKey);
    glow->hide();
    phase = kSetOut;
}

void SummonerLargeEnemy::set_out() {
    // Counts the bounces off the ceiling and the floor that fly() still has to make, not frames.
    steps_left = 6;
    wait_frames = 30;
    moves->append(make_scale_action(core, core->get_scale(), {kModelScale, kModelScale}, 30, kBraking));
    if (flights == 0) sound_interface->play_sound(kSoundShieldDown);
    // One of four quarters, then an angle within it. The speed is zero until gather_speed(), so
    // move_bounce() would leave the core in place.
    f32 quarter = f32(random_generator->next_u32() % 4);
    heading = quarter * kQuarterTurn + random_generator->next_float(kLeastAngle, kMostAngle);
    speed = kZero;
    ++phase;
}

void SummonerLargeEnemy::gather_speed() {
    moves->append(make_tween(&speed, kFirstSpeed, 120, kUnit));
    ++phase;
}

// Where it bounces off the ceiling or the floor, it summons a turret there.
void SummonerLargeEnemy::fly() {
    approach_float(speed, kSpeed, kSpeedStep);
    u32 bounces = move_bounce();
    if (bounces != 0) sound_interface->play_sound(kSoundCoreBounces);
    if (!(bounces & kUpOrDown)) return;
    owner->start_shake(kBounceShake, kBounceShakeDecay);
    // The sixth such bounce ends this phase but still summons, so a full flight brings six
    // turrets. Bounces off the sides only make a sound and are not counted.
    if (--steps_left == 0) phase = kFlyOn;
    summon();
    // The core stops at each turret and has to speed up again through approach_float().
    speed = kZero;
}

void SummonerLargeEnemy::summon() {
    // Decided by the half of the screen the core is in, not by the bounce flag. Ceiling and floor
    // differ only in the height and the vertical scale.
    const bool above = position.y < kMiddleY;
    Vec2 place{position.x, above ? kCeiling : kFloor}, scale{kUnit, above ? kHanging : kUnit};
    owner->add_object(create<DualStateSolidEnemy>(owner, place, 0, scale, nullptr, 1, kUpright), PlayStage::kEarly);
    sound_interface->play_sound(kSoundSummons);
    owner->push_effect(make_light(kBeam, {position.x, kMiddleY}));
}

void SummonerLargeEnemy::fly_on() {
    approach_float(speed, kSpeed, kSpeedStep);
    // The result is ignored: in these 60 frames it still bounces but summons nothing.
    move_bounce();
    if (--steps_left != 0) return;
    // slow_down() doesn't call approach_float(), which would work against this tween.
    moves->append(make_tween(&speed, kZero, 60, kUnit));
    ++phase;
}

void SummonerLargeEnemy::slow_down() {
    move_bounce();
    // An exact comparison, which relies on the tween ending at kZero itself. Until then the core
    // goes on moving and bouncing.
    if (speed != kZero) return;
    // The first three flights lead home; the fourth goes to kGiveUp and leaves the core where it
    // stopped.
    if (++flights >= kFlights) {
        wait_frames = 100;
        phase = kGiveUp;
        return;
    }
    moves->append(make_tween(&position, home, 60, kBraking));
    moves->append(make_scale_action_uniform(core, core->get_scale(), 60, kUnit, kBraking));
    ++phase;
}

void SummonerLargeEnemy::return_to_head() {
    // Waits for whatever is still in moves, so the socket doesn't close before the core is back
    // home and at its old scale.
    if (!moves->empty()) return;
    socket->show();
    core->set_key(kInsideKey);
    spawn_sparkles();
    wait_frames = 300;
    phase = kFire;
}

void SummonerLargeEnemy::fall_apart(const Member& end) {
    // Clears the wait and the phase for the state that takes over. Points are given in
    // state_fight() alone, so giving up earns none.
    wait_frames = 0;
    phase = kStarting;
    untouchable = 1;
    owner->event_word = 0;
    state_function = end;
}

GUEST_FUNCTION(800561F0, SummonerLargeEnemy::move_bounce)
u32 SummonerLargeEnemy::move_bounce() {
    velocity = turned({kZero, -speed}, heading);
    // At rest nothing is moved or tested, so a core that stopped at an edge doesn't bounce there
    // again.
    if (speed == kZero) return 0;
    position += velocity;
    core->set_position(position);

    u32 bounces = 0;
    // The edges are tested against a point ahead of the centre. After a turn that point lies on
    // the other side, away from the edge.
    Vec2 nose = position + turned({kZero, kNose}, heading);
    if (nose.x >= kRightEdge || nose.x <= kLeftEdge) {
        // Mirrors the direction only: at the right edge a velocity of (3, -2) gives the heading of
        // (-3, -2). The velocity itself follows in the next call.
        heading = angle_of({-velocity.x, velocity.y});
        bounces |= kSideways;
    }
    if (nose.y >= kLowerEdge || nose.y <= kUpperEdge) {
        heading = angle_of({velocity.x, -velocity.y});
        bounces |= kUpOrDown;
    }
    return bounces;
}
