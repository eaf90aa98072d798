/*
 * Lets an enemy wait unseen, appear, aim at the player once and fly on in a straight line. With a
 * delay, state_start hides the model and goes to state_wait, which counts down once the player is
 * near; without one it appears directly. Then aim runs until the appearing animation is over and
 * sets the velocity that fly adds each frame.
 */
#include "guest/stage_objects/homing_enemy.h"

#include "guest/data/game_params.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039BC08}, kUnit{0x8039BC10}, kModelScale{0x8039BC20}, kWeight{0x8039BC20};
constexpr Constant<f32> kTriggerDistance{0x8039BC0C};
constexpr Constant<f32> kSlowest{0x8039BC24}, kLevelsToUnit{0x8039BC28}, kFastest{0x8039BC2C};
constexpr Constant<Member> kStart{0x8023EEB0}, kWait{0x8023EEBC}, kHome{0x8023EEC8}, kHomeAfterWait{0x8023EED4};

struct Animations {
    be_u32 appear, fly;
};
constexpr Table<Animations> kAnimations{0x802306D8};  // by variant

constexpr s32 kDrawKey = 16;
constexpr s32 kFirstPalettes[] = {96, 224};

}  // namespace

GUEST_FUNCTION(80030890, HomingEnemy::construct)
void HomingEnemy::construct(PlayStage* owner_, const Vec2& place, u32 variant_, const PlacementRecord* record) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    variant = variant_;
    trigger_distance = kTriggerDistance;
    triggered = carries_item = 0;
    // Variant 0 takes palette 96, any other 224.
    palette = create<PaletteCycle>(kFirstPalettes[variant != 0], kUnit);
    children.append(palette);
    delay = 0;
    if (record) {
        carries_item = record->carries_item();
        // A delay of 0 would mean appearing at once in state_start, so a record's 0 becomes 1: it
        // still waits for the player, then appears in the frame in which the player comes near.
        delay = record->param_a == 0 ? 1 : s32(record->param_a);
        trigger_distance = f32(record->param_b);
    }
    state_function = kStart;
}

GUEST_FUNCTION(800309E0, HomingEnemy::update)
void HomingEnemy::update() {
    update_base();
    state_function.call(this);
    model->set_palette(palette->current_palette());
    model->set_position(position);
}

GUEST_FUNCTION(80030A60, HomingEnemy::state_start)
void HomingEnemy::state_start() {
    model = create<ModelInstance>(2);
    model->set_scale(kModelScale);
    model->set_key(kDrawKey);
    children.append(model);
    if (delay != 0) {
        model->hide();
        state_function = kWait;
    } else {
        appear();
        state_function = kHome;
    }
}

GUEST_FUNCTION(80030BD0, HomingEnemy::state_wait)
void HomingEnemy::state_wait() {
    owner->apply_scroll(position);
    // Only the horizontal distance counts. Once triggered it stays so, even if the player moves
    // away again.
    if (!triggered) triggered = std::abs(owner->player()->get_position().x - centre().x) <= trigger_distance;
    if (triggered) --delay;
    // An enemy not yet triggered also returns here, as its delay is still at least 1. A delay of 3
    // ends in the third frame, counting the one that triggers it.
    if (delay != 0) return;
    appear();
    model->show();
    state_function = kHomeAfterWait;
}

void HomingEnemy::appear() {
    if (variant == 1) sound_interface->play_sound(kSoundHomingAppears);
    // It must stop at its end, because aim waits for the model to stop running.
    model->play(kAnimations[variant].appear, kStopAtEnd, 0, game_params->appear_animation_speed);
    set_weight(kWeight);
}

GUEST_FUNCTION(80030D30, HomingEnemy::state_home)
void HomingEnemy::state_home() {
    if (was_hit()) {
        u32 palette = variant == 0 ? kExplosionPalette : 0;
        return shot_down({.points = 200, .drops_item = carries_item, .palette = palette});
    }
    if (has_left_field()) return finish();
    // Hit boxes are added by fly alone, so there are none while it appears.
    if (phase == kAppearing) aim();
    else if (phase == kFlying) fly();
}

// Once it is there. Until it flies, it can't be hit.
void HomingEnemy::aim() {
    owner->apply_scroll(position);
    if (model->is_running()) return;
    model->play(kAnimations[variant].fly, kLoop, 0, kUnit);
    f32 angle = angle_to(owner->player());
    f32 speed = f32(u32(rank_level)) / kLevelsToUnit + kSlowest;
    // The speed grows with rank up to kFastest. The minus sign makes angle 0 point towards smaller
    // y, and turned then swings that to the player's direction.
    velocity = turned({kZero, -std::clamp<f32>(speed, kSlowest, kFastest)}, angle);
    phase = kFlying;
}

void HomingEnemy::fly() {
    position += velocity;
    Vec2i place{to_s32(position.x), to_s32(position.y)};  // not floored
    add_hit_boxes(Rect::around(place, 16, 16), kUnit);
}

GUEST_FUNCTION(80031110, HomingEnemy::shot_variant)
GUEST_FUNCTION(80031120, SimpleObject::destroy)
GUEST_FUNCTION(80031180, pair_static_init<0x8039A6A0, 0x8039BC48, 0x8039BC08>)
