/*
 * Moves an enemy in hops along the floor or, mirrored, along a ceiling, and stops it near the top
 * of a hop to fire. After setup, wait_on_screen holds it until it has come far enough, and act
 * then runs each frame, passing control to hop or to the class's own fire by phase. The class sets
 * ready_to_fire for a stop; rise uses it up, and stand_up leads back to hopping. Gravity works on
 * the velocity throughout, but only hop adds the velocity to the position.
 */
#include "guest/stage_objects/hopping_shooter.h"

#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/terrain_aimed_shooter.h"
#include "guest/stage_objects/terrain_random_shooter.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

constexpr s32 kDrawKey = 16;
constexpr s32 kWallPause = 15;  // frames in which no wall is noticed, after it has turned round

template<class Shooter>
void HoppingShooter<Shooter>::construct(PlayStage* owner_, const Vec2& place, u8 on_ceiling_,
                                        const PlacementRecord* record) {
    constexpr auto& own = Shooter::kNumbers;
    StageObject::construct(owner_, place, {own.zero, own.zero});
    vtable = Shooter::kTable;
    // Without a record it neither comes from the left nor carries an item.
    from_left = record && record->flags & 1;
    on_ceiling = on_ceiling_;
    ready_to_fire = 0;
    wait_frames = 0;
    self()->wall_pause = 0;
    self()->carries_item = record && record->carries_item();
    // Runs after the shared fields are set, so a class may change them here. The state function is
    // set afterwards and would replace any choice made in begin.
    self()->begin();
    state_function = own.setup;
}

template<class Shooter> void HoppingShooter<Shooter>::update() {
    update_base();
    // Scrolled before the state runs, so entry and terrain tests see the place on the current
    // ground.
    owner->apply_scroll(position);
    state_function.call(this);
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

template<class Shooter> void HoppingShooter<Shooter>::setup() {
    constexpr auto& own = Shooter::kNumbers;
    model = add_model({1, own.hopping, kLoop, own.unit, own.model_scale, kDrawKey});
    model->set_tint_source(owner);
    model->set_rotation(on_ceiling ? own.upside_down : own.zero);
    model->set_flip(on_ceiling);
    if (from_left) model->hide();
    palette = create<PaletteCycle>(self()->carries_item ? 32 : 0, own.unit);
    children.append(palette);
    state_function = from_left ? own.wait_at_left : own.wait;
}

template<class Shooter> void HoppingShooter<Shooter>::wait_on_screen() {
    constexpr auto& own = Shooter::kNumbers;
    // Both kinds wait for x to fall below a limit. The one from the left gets there hidden and is
    // shown only then.
    if (!(position.x < (from_left ? own.left_entry : own.right_entry))) return;
    if (from_left) model->show();
    set_weight(own.weight);
    state_function = from_left ? own.act_from_left : own.act;
}

// It goes on falling while it stands in the air to fire.
template<class Shooter> void HoppingShooter<Shooter>::act() {
    constexpr auto& own = Shooter::kNumbers;
    if (was_hit()) return shot_down({.points = 300, .drops_item = self()->carries_item}, kSoundShooterLost);
    if (has_left_field()) return finish();
    if (self()->wall_pause != 0) --self()->wall_pause;
    // Waiting skips the phase and with it the movement, so it hangs where it stopped. Its falling
    // speed still builds up below, and hop starts with that speed afterwards.
    if (wait_frames != 0) --wait_frames;
    else act_in_phase();
    approach_float(velocity.y, on_ceiling ? own.fastest_fall_up : own.fastest_fall, own.gravity);
    // The box is turned before the position is added, so it turns about the feet: half a turn
    // makes it reach from 0 to 32 below them.
    add_hit_boxes(turned_box({-16, -32, 16, 0}, model->get_rotation()) + floored(position), own.unit);
}

template<class Shooter> void HoppingShooter<Shooter>::act_in_phase() {
    constexpr auto& own = Shooter::kNumbers;
    switch (phase) {
    case kSettingOff:
        velocity.x = from_left ? own.speed : -own.speed;
        velocity.y = on_ceiling ? -own.first_fall : own.first_fall;
        phase = kHopping;
        // The first hop starts in the same frame.
        [[fallthrough]];
    case kHopping: return hop();
    case kStandingUp:
        if (model->is_running()) return;
        model->play(own.hopping, kLoop, 0, own.unit);
        phase = kHopping;
        return;
    // kStopped comes here, as does any further phase a class uses for firing.
    default: self()->fire();
    }
}

template<class Shooter> void HoppingShooter<Shooter>::hop() {
    constexpr auto& own = Shooter::kNumbers;
    // Landing is tested only on the way back to the ground, or to the ceiling, so the ground it
    // jumps off doesn't end the hop at once.
    bool falls = on_ceiling ? velocity.y < own.zero : velocity.y >= own.zero;
    if (!falls) rise();
    else if (terrain_hit({0, 0})) self()->land();
    position += velocity;
}

template<class Shooter> void HoppingShooter<Shooter>::rise() {
    constexpr auto& own = Shooter::kNumbers;
    // Looks 16 ahead and 16 away from the ground: going left on the floor, that is {-16, -16}. The
    // pause keeps it from turning round frame after frame in a narrow gap.
    if (self()->wall_pause == 0 && terrain_hit({velocity.x > own.zero ? 16 : -16, on_ceiling ? 16 : -16})) {
        self()->wall_pause = kWallPause;
        velocity.x = -velocity.x;
    }
    // The vertical speed is near zero at the top of a hop. Clearing the flag allows one stop each
    // time it is set.
    if (ready_to_fire && std::abs(velocity.y) <= own.slow_enough_to_stop) {
        ready_to_fire = 0;
        model->play(own.stopping, kStopAtEnd, 0, own.unit);
        phase = kStopped;
    }
}

template<class Shooter> void HoppingShooter<Shooter>::shoot(f32 angle) {
    constexpr auto& own = Shooter::kNumbers;
    Vec2 muzzle = position + Vec2{own.zero, on_ceiling ? own.gun_height_upside_down : own.gun_height};
    owner->add_object(create<EnemyBullet>(owner, muzzle, 0, angle, bullet_speed_scaled(rank_level)));
}

// One bullet after the other, once it has stopped.
template<class Shooter> void HoppingShooter<Shooter>::sweep(Sweep& sweep) {
    if (model->is_running()) return;
    shoot(sweep.angle);
    // With an interval of 4, four frames are skipped and the next shot falls in the fifth. The
    // wait also follows the last shot, before it stands up.
    wait_frames = sweep.interval;
    sweep.angle += sweep.step;
    // There must be at least one shot at the start, since a count of 0 would go to -1 and miss
    // this test.
    if (--sweep.shots_left == 0) stand_up();
}

template<class Shooter> void HoppingShooter<Shooter>::stand_up() {
    // Still the stopping animation, only at another speed; when it has run out, act_in_phase goes
    // back to the hopping one.
    model->set_speed(Shooter::kNumbers.standing_up_speed);
    phase = kStandingUp;
}

template<class Shooter> Vec2 HoppingShooter<Shooter>::muzzle_point() {
    constexpr auto& own = Shooter::kNumbers;
    return position + turned({own.zero, own.gun_height}, model->get_rotation());
}

// The template's bodies are in this file, so a further shooter class needs its own line here to
// link.
template struct HoppingShooter<TerrainAimedShooter>;
template struct HoppingShooter<TerrainRandomShooter>;

GUEST_FUNCTION(80034E70, TerrainAimedShooter::construct)
GUEST_FUNCTION(800350E0, TerrainAimedShooter::update)
GUEST_FUNCTION(80035170, TerrainAimedShooter::setup)
GUEST_FUNCTION(800352F0, TerrainAimedShooter::wait_on_screen)
GUEST_FUNCTION(800353B0, TerrainAimedShooter::act)
GUEST_FUNCTION(80034F50, TerrainAimedShooter::muzzle_point)
GUEST_FUNCTION(80035EF0, SimpleObject::destroy)

GUEST_FUNCTION(80035F80, TerrainRandomShooter::construct)
GUEST_FUNCTION(80036210, TerrainRandomShooter::update)
GUEST_FUNCTION(800362A0, TerrainRandomShooter::setup)
GUEST_FUNCTION(80036450, TerrainRandomShooter::wait_on_screen)
GUEST_FUNCTION(80036510, TerrainRandomShooter::act)
GUEST_FUNCTION(80036080, TerrainRandomShooter::muzzle_point)
GUEST_FUNCTION(80036FC0, SimpleObject::destroy)
