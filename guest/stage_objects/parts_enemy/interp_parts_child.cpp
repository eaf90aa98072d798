/*
 * Flies one child of an InterpPartsEnemy across the field and puts an attack box around it. The
 * constructor sets a leftward speed that depends on rank, and a first state. update runs the
 * current state: init builds the model and hands over to move, which adds the velocity. spawn_fans
 * in the enemy's code replaces both velocity and state_function right after creation.
 */
#include "guest/stage_objects/parts_enemy/interp_parts_child.h"

#include "guest/data/palette_manager.h"
#include "guest/display/model_instance.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<f32> kZero{0x8039B6C0}, kUnit{0x8039B6BC}, kModelScale{0x8039B6B8};
constexpr Constant<f32> kSpeed{0x8039B7B0}, kSpeedPerRank{0x8039B7B4}, kFieldMargin{0x8039B7B8};
constexpr Constant<Member> kInit{0x8023D09C}, kMove{0x8023D0B4};

constexpr u32 kImages = 6;
constexpr s32 kLargeAnimation = 86, kSmallAnimation = 87;
constexpr s32 kDrawKey = 7;
constexpr u32 kColours = 320;

}  // namespace

GUEST_FUNCTION(80016550, InterpPartsChild::construct)
void InterpPartsChild::construct(PlayStage* owner, const Vec2& position, u8 sender_comes_back, u8 small_) {
    StageObject::construct(owner, position, {kZero, kZero});
    velocity.x = -(kSpeed + f32(u32(rank_level)) * kSpeedPerRank);
    vtable = kTable;
    unused_204 = sender_comes_back;
    small = small_;
    state_function = kInit;
}

GUEST_FUNCTION(80016650, InterpPartsChild::update)
void InterpPartsChild::update() {
    // Comes before the rest, so a child that has struck or left adds no further attack box.
    if (hit_partner || is_off_field({kFieldMargin, kFieldMargin})) return finish();
    update_base();
    // On the first frame this is init, which creates the model that the next line needs.
    state_function.call(this);
    model->set_position(position);
    add_hit_box(kAttack, Rect::around(floored(position), small ? 12 : 16, 6), kUnit);
}

GUEST_FUNCTION(80016800, InterpPartsChild::init)
void InterpPartsChild::init() {
    set_weight(kUnit);
    model = add_model({kImages, small ? kSmallAnimation : kLargeAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_palette(palette_manager->convert(kColours));
    state_function = kMove;
}

GUEST_FUNCTION(800168F0, InterpPartsChild::move)
void InterpPartsChild::move() { position += velocity; }
