/*
 * Moves a piece of debris in one of two forms, chosen by the constructor. The thrown form waits
 * out its delay, flies by its velocity and stops at the terrain; if a SolidPartEnemy is the ground
 * there, it hands over its place and animation frame and finishes. The settled form keeps an
 * offset from its carrier, which place() turns into a spot on the screen for both model and hit
 * boxes.
 */
#include "guest/stage_objects/enemy_part.h"

#include "guest/kernel/mt_random.h"
#include "guest/kernel/runtime_library.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/solid_part_enemy.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

namespace {

constexpr Constant<Member> kThrownSetup{0x802414A8}, kSettledSetup{0x802414B4}, kMain{0x802414C0};

constexpr Constant<f32> kZero{0x8039C8B0}, kUnit{0x8039C8E8}, kModelScale{0x8039C8EC};
constexpr Constant<f32> kSlowest{0x8039C8F0}, kFastest{0x8039C8F4};  // of their animations
constexpr Constant<f32> kWeight{0x8039C8F8}, kSettledWeight{0x8039C8F0};
constexpr Constant<f32> kLeftEnd{0x8039C8FC};

constexpr s32 kAnimation = 107, kDrawKey = 15;

}  // namespace

void EnemyPart::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, u32 delay_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    carrier = nullptr;
    delay = delay_;
    state_function = kThrownSetup;
}

GUEST_FUNCTION(800649C0, constructor<EnemyPart, PlayStage*, const Vec2&, SolidPartEnemy*, s32>)
void EnemyPart::construct(PlayStage* owner_, const Vec2& place, SolidPartEnemy* carrier_, s32 frame) {
    SimpleObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    carrier = carrier_;
    delay = 0;
    settled_frame = frame;
    phase = kSettled;
    state_function = kSettledSetup;
}

GUEST_FUNCTION(80064A80, EnemyPart::update)
void EnemyPart::update() {
    // While the delay runs nothing else does, not even scrolling, and there is no model yet. With
    // a delay of 3, three updates pass and the fourth runs the setup.
    if (delay != 0) {
        --delay;
        return;
    }
    if (!carrier) owner->apply_scroll(position);
    state_function.call(this);
    // The state may have finished the part, by a hit or by leaving, and then the model is left
    // alone.
    if (state != kRunning) return;
    if (carrier) model->set_position(place());
    else model->set_position(position);
}

// On the screen.
Vec2i EnemyPart::place() {
    if (!carrier) return floored(position);
    Vec2 column = carrier->column_offset(position.y > kZero);
    // Each term is rounded down by itself, which can differ from rounding the sum: 0.6 and 0.6
    // give 0 here, not 1. Model and hit boxes both use this result, so they stay together.
    return floored(position) + floored(column) + floored(carrier->get_position());
}

GUEST_FUNCTION(80064CB0, EnemyPart::state_setup)
void EnemyPart::state_setup() {
    model = add_model({2, kAnimation, kLoop, kUnit, kModelScale, kDrawKey});
    model->set_speed(random_generator->next_float(kSlowest, kFastest));
    if (carrier) {
        // A settled piece stands still at the frame in which it landed, so the random speed set
        // above gives way to 0.
        model->set_speed(kZero);
        model->set_frame(settled_frame);
    }
    set_weight(carrier ? kSettledWeight : kWeight);
    state_function = kMain;
}

GUEST_FUNCTION(80064DC0, EnemyPart::state_main)
void EnemyPart::state_main() {
    if (was_hit()) {
        // With a carrier the position is just an offset. The model has the place on the screen,
        // and it is taken over before the part is shot down.
        position = model->get_position();
        return shot_down({.points = 100, .drops_item = true, .palette = kExplosionPalette});
    }
    if (phase == kThrown) fly();
    // fly() may have finished the part, and then it must not leave hit boxes behind.
    if (state != kRunning) return;
    add_hit_box(kTarget, Rect::around(place(), 12, 12), kUnit);
    add_hit_box(kAttack, Rect::around(place(), 8, 8), kUnit);
}

void EnemyPart::fly() {
    if (position.x < kLeftEnd) return finish();
    position += velocity;
    if (terrain_hit({0, 0}) != 0) land();
}

// On ordinary ground the phase stays kThrown with no velocity, so this runs again in each frame in
// which the piece touches the terrain. It then moves with the scrolling alone.
void EnemyPart::land() {
    model->set_speed(kZero);
    velocity = {kZero, kZero};
    Ptr<SimpleObject> ground = nullptr;
    ground_list->query(floored(position), &ground);
    auto* enemy = cast<SolidPartEnemy>(ground);
    if (!enemy) return;
    // The frame goes along so that the piece that takes over can show the same pose.
    enemy->settle(position, model->get_frame());
    finish();
}
