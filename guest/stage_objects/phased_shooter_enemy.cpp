/*
 * Flies an enemy in, brakes it, lets it fire from two opposite sides while its animation turns,
 * and sends it off. update() handles damage and drawing, then calls the state function: init()
 * once, after that run_phase(), which moves the enemy and picks a step by phase and wait_frames.
 * The steps don't shoot themselves; they start tweens on fire_rate and model_speed, which fire()
 * and the model follow frame by frame.
 */
#include "guest/stage_objects/phased_shooter_enemy.h"

#include "guest/data/palette_manager.h"
#include "guest/display/interpolation.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"
#include "runtime/core/convert.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<Member> kInit{0x8023F978}, kRunPhase{0x8023F984};
// Its entries are compared with the case labels in run_phase(), so the two have to be kept in
// step.
constexpr Table<be_u32> kPhases{0x8023F990};  // which of the cases below each phase runs
constexpr u32 kPhaseCount = 22;

constexpr Constant<f32> kZero{0x8039C050}, kUnit{0x8039C054};
constexpr Constant<f32> kModelScale{0x8039C078}, kWeight{0x8039C07C};
constexpr Constant<f32> kLongestReload{0x8039C058}, kShortestReload{0x8039C05C}, kAnglePerFrame{0x8039C060};
constexpr Constant<f32> kEntryVelocity{0x8039C080}, kStopLine{0x8039C084}, kAcceleration{0x8039C088};
constexpr Constant<f32> kTurningSpeed{0x8039C08C};
constexpr Constant<f32> kFirstDeparture{0x8039C090}, kSecondDeparture{0x8039C094};

constexpr s32 kFlyAnimation = 13, kDrawKey = 16;
constexpr u32 kItemPalette = 32;

}  // namespace

GUEST_FUNCTION(8003EB00, PhasedShooterEnemy::construct)
void PhasedShooterEnemy::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    model = nullptr;
    wait_frames = 0;
    model_speed = kUnit;
    // With a rate of zero the countdown stands still above zero, so no shot falls before
    // start_firing() raises the rate.
    fire_countdown = kUnit;
    fire_rate = kZero;
    departure = s32(record->param_a);
    carries_item = record->carries_item();
    state_function = kInit;
}

GUEST_FUNCTION(8003EBD0, PhasedShooterEnemy::destroy)
void* PhasedShooterEnemy::destroy(s32 flag) {
    // The model is not among the children, unlike the palette, so it is deleted here and ticked by
    // hand in update().
    delete_node(model);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(8003EC70, PhasedShooterEnemy::update)
void PhasedShooterEnemy::update() {
    update_base();
    if (was_hit()) {
        bool destroyed = take_damage(hit_strength);
        // The strength is cleared once it has been taken off, so that it counts a single time.
        hit_strength = kZero;
        if (destroyed) return shot_down({.points = 300, .drops_item = carries_item});
    }
    if (has_left_field_sides()) return finish();
    // Null until init() has run, further down in the first update. The palette is created there
    // too, so this test covers both.
    if (model) {
        model->set_speed(model_speed);
        model->tick();
        model->set_palette(palette->current_palette());
    }
    state_function.call(this);
    model->set_position(position);
    fire();
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

void PhasedShooterEnemy::fire() {
    fire_countdown -= fire_rate;
    if (fire_countdown > kZero) return;
    // The reload is added, not assigned, so the overshoot carries over: at -0.75 a reload of 10
    // gives 9.25. It gets shorter by one with each loop level, down to kShortestReload.
    fire_countdown += std::max<f32>(kLongestReload - f32(u32(owner->loop_level())), kShortestReload);
    for (u32 side : {90, 270}) {
        // The shots follow the picture: both angles go back by kAnglePerFrame for each animation
        // frame and stay 180 degrees apart.
        f32 angle = snapped_angle(f32(side) - kAnglePerFrame * f32(model->get_frame()));
        owner->add_object(create<EnemyBullet>(owner, position, 0, angle, bullet_speed_scaled(rank_level)));
    }
}

GUEST_FUNCTION(8003F020, PhasedShooterEnemy::init)
void PhasedShooterEnemy::init() {
    model = create<ModelInstance>(1);
    model->play(kFlyAnimation, kLoop, 0, kUnit);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    model->set_palette(carries_item ? palette_manager->convert(kItemPalette) : nullptr);
    palette = create<PaletteCycle>(carries_item ? kItemPalette : 0, kUnit);
    children.append(palette);
    model_speed = model->get_speed();
    set_weight(kWeight);
    state_function = kRunPhase;
}

GUEST_FUNCTION(8003F150, PhasedShooterEnemy::run_phase)
void PhasedShooterEnemy::run_phase() {
    // Movement comes before the wait test, so the enemy keeps its velocity during a wait.
    position += velocity;
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    // A phase outside the table, negative ones included after the cast, gives 0, which matches no
    // case: the enemy just moves on.
    switch (u32(phase) < kPhaseCount ? u32(kPhases[phase]) : 0) {
    case 0x8003F1C8:
        velocity = {kEntryVelocity, kZero};
        phase = kApproaching;
        [[fallthrough]];
    case 0x8003F1E8:
        if (has_reached_stop_line()) phase = kBraking;
        return;
    case 0x8003F27C: return brake();
    case 0x8003F3A0: return start_firing();
    case 0x8003F448:
        stop_firing();
        phase = kLeaving;
        [[fallthrough]];
    case 0x8003F580: approach_float(velocity.x, kFirstDeparture, kAcceleration); return;
    case 0x8003F5E0:
        stop_firing();
        phase = kLeavingOtherwise;
        return;
    case 0x8003F71C: approach_float(velocity.x, kSecondDeparture, kAcceleration); return;
    }
}

// The higher or lower the player, the further it flies.
bool PhasedShooterEnemy::has_reached_stop_line() {
    f32 distance = std::abs(owner->player()->centre().y - position.y);
    return position.x < kStopLine - f32(to_s32(distance) / 4);
}

void PhasedShooterEnemy::brake() {
    // Repeated each frame until approach_float() reports that the target is reached.
    if (!approach_float(velocity.x, kZero, kAcceleration)) return;
    wait_frames = 30;
    // The sign flips, so the animation slows down, reverses and speeds up the other way. This
    // starts during the 30 frames of waiting, before the guns do.
    children.append(make_tween(&model_speed, kTurningSpeed * -model_speed, 60, kUnit, 10));
    phase = kFiring;
}

void PhasedShooterEnemy::start_firing() {
    wait_frames = 120;
    children.append(create<ValueInterpAction>(&fire_rate, ValueInterp(kZero, kUnit, 30, kUnit), 0));
    // Departure 0 gives phase 10, 1 gives 20 and -1 gives 0, the entry again. param_a must be one
    // of these, as other values lead out of the table. The new phase starts after the 120 frames
    // of firing.
    phase = 10 * (departure + 1);
}

void PhasedShooterEnemy::stop_firing() {
    // Turns the animation back to its first direction while the shots get rarer and cease, both
    // over 120 frames.
    children.append(make_tween(&model_speed, -model_speed, 120, kUnit));
    children.append(make_tween(&fire_rate, kZero, 120, kUnit));
}

GUEST_FUNCTION(8003F7A0, pair_static_init<0x8039A720, 0x8039C098, 0x8039C050>)
