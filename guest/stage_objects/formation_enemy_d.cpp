/*
 * Flies a member straight to the left on top of the scrolling of the ground, firing as it goes.
 * The first update runs setup, which makes the model and palette and starts the fire timer; act
 * runs after that. It has its own update in place of the one in FormationMember.
 */
#include "guest/stage_objects/formation_enemy_d.h"

#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kSetup{0x8023F898}, kAct{0x8023F8A4};

constexpr Constant<f32> kZero{0x8039BFD0}, kSpeed{0x8039BFD4}, kUnit{0x8039BFD8};
constexpr Constant<f32> kModelScale{0x8039BFDC}, kWeight{0x8039BFDC};

constexpr s32 kFlyAnimation = 14, kDrawKey = 16;

}  // namespace

GUEST_FUNCTION(8003D780, FormationEnemyD::construct)
void FormationEnemyD::construct(PlayStage* owner_, FormationGroup* group_, const Vec2& place) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    group = group_;
    speed = kSpeed;
    fire_timer.init(-1, 96, 0);
    velocity = {-speed, kZero};
    state_function = kSetup;
}

GUEST_FUNCTION(8003D860, FormationEnemyD::update)
void FormationEnemyD::update() {
    update_base();
    state_function.call(this);
    // The state may just have ended the member, and then its model is left alone. No null test is
    // needed, as setup makes the model in the first call.
    if (state != kRunning) return;
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

GUEST_FUNCTION(8003D8F0, FormationEnemyD::setup)
void FormationEnemyD::setup() {
    model = add_model({1, kFlyAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    palette = create<PaletteCycle>(0, kUnit);
    children.append(palette);
    fire_timer.init(90 - 2 * rank_level, 16, 0);
    set_weight(kWeight);
    state_function = kAct;
}

GUEST_FUNCTION(8003DA00, FormationEnemyD::act)
void FormationEnemyD::act() {
    // A hit that take_damage doesn't report as the last one lets it fly on in the same frame.
    if (was_hit() && take_damage(hit_strength)) return lose_formation_member(this, group);
    position += velocity;
    owner->apply_scroll(position);
    if (has_left_field()) return finish();
    fire_timer.tick(this, 0);
    add_hit_boxes(Rect::around(floored(position), 12, 12), kUnit);
}

GUEST_FUNCTION(8003DCD0, SimpleObject::destroy)
GUEST_FUNCTION(8003DD30, pair_static_init<0x8039A710, 0x8039BFE8, 0x8039BFD0>)
