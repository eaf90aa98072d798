/*
 * Carries a thrown rock from its first update to its end. construct only stores the settings and
 * selects state_setup, which builds the model in the first update and hands over to state_flight.
 * From then on each update scrolls the position, runs the flight and places the model. The flight
 * ends by shattering on a hit, or without a score beyond the field or on terrain.
 */
#include "guest/object_framework/falling_object.h"

#include "guest/display/model_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"
#include "runtime/core/convert.h"

#include <cstdlib>

constexpr Constant<f32> kZero{0x8039B9E8}, kUnit{0x8039B9EC}, kModelScale{0x8039B9F0}, kHalfTurn{0x8039B9F4};
constexpr Constant<f32> kFieldMargin{0x8039B9F8}, kPullUp{0x8039B9FC}, kPullDown{0x8039BA00};
constexpr Constant<Member> kSetup{0x8023E6B4}, kFlight{0x8023E6A8};

constexpr s32 kRockAnimation = 89, kShatterAnimation = 92;
constexpr s32 kDrawKey = 16;
constexpr s32 kPoints = 50;

void FallingObject::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, u8 reverse_, s32 size,
                              f32 speed) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    reverse = reverse_;
    size_class = size;
    anim_speed = speed;
    state_function = kSetup;
    ++falling_object_count.get();
}

GUEST_FUNCTION(80022680, FallingObject::destroy)
void* FallingObject::destroy(s32 flag) {
    --falling_object_count.get();
    return SimpleObject::destroy(flag);
}

GUEST_FUNCTION(800226F0, FallingObject::update)
void FallingObject::update() {
    owner->apply_scroll(position);
    // The scroll comes before the state and the model after it, so the flight tests the scrolled
    // position and the model shows this frame's movement.
    state_function.call(this);
    model->set_position(position);
}

GUEST_FUNCTION(80022760, FallingObject::state_setup)
void FallingObject::state_setup() {
    model = add_model({2, kRockAnimation + size_class, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_tint_source(owner);
    model->set_rotation(reverse ? kHalfTurn : kZero);
    model->set_speed(anim_speed);
    set_weight(kUnit);
    state_function = kFlight;
}

GUEST_FUNCTION(80022870, FallingObject::state_flight)
void FallingObject::state_flight() {
    // The hit is tested first: a rock that is shot while it leaves the field still scores.
    if (was_hit()) return shatter();
    if (is_off_field({kFieldMargin, kFieldMargin}) || terrain_hit({0, 0})) return finish();

    velocity.y += reverse ? kPullUp : kPullDown;
    position += velocity;
    // Classes 0, 1 and 2 give 8, 11 and 14; the box to shoot at is 4 larger, so 12, 15 and 18.
    s32 half_size = 8 + 3 * size_class;
    add_hit_box(kAttack, half_size);
    add_hit_box(kTarget, half_size + 4);
}

void FallingObject::shatter() {
    sound_interface->play_sound(kSoundEnemyLost);
    owner->add_score(0, kPoints);
    model->play(kShatterAnimation, kStopAtEnd, 0, kUnit);
    actions.append_all({make_wait_anim_action(model), finish_later(this)});
}

// Only one diagonal of the box turns with the model: half-way between quarter turns it has no width.
void FallingObject::add_hit_box(HitRole role, s32 half_size) {
    // Half a turn takes (8, 8) to about (-8, -8); the absolute values below keep the extents
    // positive.
    Vec2 corner = turned({f32(half_size), f32(half_size)}, model->get_rotation());
    Rect box = Rect::around(floored(position), std::abs(to_s32(corner.x)), std::abs(to_s32(corner.y)));
    HitRecord record{this, kEnemySide, role, box, kUnit};
    hit_list->add(record);
}
