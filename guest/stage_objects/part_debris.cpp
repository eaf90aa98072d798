#include "guest/stage_objects/part_debris.h"

#include "guest/kernel/mt_random.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kUnit{0x8039CA38}, kWeight{0x8039CA54};
constexpr Constant<f32> kModelScale{0x8039CA48}, kMirroredScale{0x8039CA64};
constexpr Constant<f32> kFieldMargin{0x8039CA68};

constexpr s32 kFirstAnimation = 131, kCrumbleAnimation = 54, kDrawKey = 7;
constexpr u32 kShapes = 3;

}  // namespace

void PartDebris::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_) {
    shape = random_generator->next_u32() % kShapes;
    StageObject::construct(owner_, place, velocity_);
    vtable = kTable;
    model = nullptr;
    set_weight(kWeight);
}

GUEST_FUNCTION(80068F70, PartDebris::destroy)
void* PartDebris::destroy(s32 flag) {
    delete_node(model);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80069010, PartDebris::is_unbreakable)
u32 PartDebris::is_unbreakable() { return owner->difficulty >= kNormalGame; }

GUEST_FUNCTION(80069030, PartDebris::update)
void PartDebris::update() {
    update_base();
    owner->apply_scroll(position);
    if (has_left_field() || hit_partner) return finish();
    if (!is_unbreakable() && was_hit()) {
        die_with_sound({.points = 0});
        return finish();
    }
    if (phase == kAppearing) appear();

    position += velocity;
    model->set_position(position);
    model->tick();
    if (terrain_hit({0, 0}) != 0) {
        owner->spawn_effect(0, kCrumbleAnimation, position);
        return finish();
    }
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();
    add_hit_boxes(Rect::around(floored(centre()), 7, 7), kUnit);
}

void PartDebris::appear() {
    phase = kFlying;
    u32 sides = random_generator->next_u32();
    model = create<ModelInstance>(2);
    model->set_key(kDrawKey);
    model->set_scale(sides & 1 ? kModelScale : kMirroredScale, sides & 2 ? kModelScale : kMirroredScale);
    model->play(kFirstAnimation + s32(shape), kLoop, 0, kUnit);
}
