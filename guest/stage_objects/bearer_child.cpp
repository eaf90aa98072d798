/*
 * Moves an object across the field at a constant velocity, spinning, until it is off the field by
 * more than a margin. The first state only builds the model, so movement starts one frame later.
 * The model and the hit box are placed after the state has run, and so match the new position.
 */
#include "guest/stage_objects/bearer_child.h"

#include "guest/kernel/mt_random.h"

namespace {

constexpr Constant<Member> kSetup{0x802417FC}, kFly{0x80241808};

constexpr Constant<f32> kUnit{0x8039C994}, kModelScale{0x8039C988}, kFieldMargin{0x8039C9A8};

constexpr s32 kAnimation = 127, kDrawKey = 16;

}  // namespace

void BearerChild::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_) {
    StageObject::construct(owner_, place, velocity_);
    vtable = kTable;
    rotation = f32(random_generator->next_u32() % 360);
    set_weight(kUnit);
    state_function = kSetup;
}

GUEST_FUNCTION(80067A50, BearerChild::update)
void BearerChild::update() {
    update_base();
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    // The spin follows the horizontal speed: -3 turns it by -3 a frame, and a purely vertical
    // flight does not turn it.
    rotation += velocity.x;
    state_function.call(this);
    model->set_position(position);
    model->set_rotation(rotation);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

GUEST_FUNCTION(80067C20, BearerChild::state_setup)
void BearerChild::state_setup() {
    model = add_model({2, kAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    state_function = kFly;
}

GUEST_FUNCTION(80067CE0, BearerChild::state_fly)
void BearerChild::state_fly() { position += velocity; }

GUEST_FUNCTION(80067D10, SimpleObject::always_one)
