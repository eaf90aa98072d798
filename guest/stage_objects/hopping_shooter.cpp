#include "guest/stage_objects/hopping_shooter.h"

#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

constexpr s32 kDrawKey = 16;
constexpr s32 kWallPause = 15;  // after it has turned round

void HoppingShooter::begin(PlayStage* owner_, const Vec2& place, u8 on_ceiling_, const PlacementRecord* record,
                           const Numbers& own) {
    StageObject::construct(owner_, place, {own.zero, own.zero});
    from_left = record && record->flags & 1;
    on_ceiling = on_ceiling_;
    ready_to_fire = 0;
    pause = 0;
}

GUEST_FUNCTION(800350E0, HoppingShooter::update)
GUEST_FUNCTION(80036210, HoppingShooter::update)
void HoppingShooter::update() {
    update_base();
    owner->apply_scroll(position);
    state_function.call(this);
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

void HoppingShooter::add_pictures(bool carries_item, const Numbers& own) {
    model = add_model({1, own.hopping, kLoop, own.unit, own.model_scale, kDrawKey});
    model->set_tint_source(owner);
    model->set_rotation(on_ceiling ? own.upside_down : own.zero);
    model->set_flip(on_ceiling);
    if (from_left) model->hide();
    palette = create<PaletteCycle>(carries_item ? 32 : 0, own.unit);
    children.append(palette);
}

bool HoppingShooter::has_come_near(const Numbers& own) {
    if (!(position.x < (from_left ? own.left_entry : own.right_entry))) return false;
    if (from_left) model->show();
    set_weight(own.weight);
    return true;
}

void HoppingShooter::set_off(const Numbers& own) {
    velocity.x = from_left ? own.hop_speed : -own.hop_speed;
    velocity.y = on_ceiling ? -own.first_fall : own.first_fall;
    phase = kHopping;
}

bool HoppingShooter::is_landing(const Numbers& own) {
    return on_ceiling ? velocity.y < own.zero : velocity.y >= own.zero;
}

void HoppingShooter::rise(be_s32& wall_pause, const Numbers& own) {
    if (wall_pause == 0 && terrain_hit({velocity.x > own.zero ? 16 : -16, on_ceiling ? 16 : -16})) {
        wall_pause = kWallPause;
        velocity.x = -velocity.x;
    }
    if (ready_to_fire && std::abs(velocity.y) <= own.slow_enough_to_stop) {
        ready_to_fire = 0;
        model->play(own.stopping, kStopAtEnd, 0, own.unit);
        phase = kStopped;
    }
}

// Also while it stands in the air to fire.
void HoppingShooter::fall(const Numbers& own) {
    approach_float(velocity.y, on_ceiling ? own.fastest_fall_up : own.fastest_fall, own.gravity);
}

void HoppingShooter::add_body(const Numbers& own) {
    add_hit_boxes(turned_box({-16, -32, 16, 0}, model->get_rotation()) + floored(position), own.unit);
}

void HoppingShooter::shoot(f32 angle, const Numbers& own) {
    Vec2 muzzle = position + Vec2{own.zero, on_ceiling ? own.gun_height_upside_down : own.gun_height};
    owner->add_object(create<EnemyBullet>(owner, muzzle, 0, angle, bullet_speed_scaled(rank_level)));
}

// One bullet after the other, once it has stopped.
void HoppingShooter::sweep(Sweep& sweep, const Numbers& own) {
    if (model->is_running()) return;
    shoot(sweep.angle, own);
    pause = sweep.interval;
    sweep.angle += sweep.step;
    if (--sweep.shots_left == 0) stand_up(own);
}

void HoppingShooter::stand_up(const Numbers& own) {
    model->set_speed(own.standing_up_speed);
    phase = kStandingUp;
}

void HoppingShooter::go_on_hopping(const Numbers& own) {
    if (model->is_running()) return;
    model->play(own.hopping, kLoop, 0, own.unit);
    phase = kHopping;
}

Vec2 HoppingShooter::gun(const Numbers& own) {
    return position + turned({own.zero, own.gun_height}, model->get_rotation());
}
