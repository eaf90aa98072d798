#include "guest/display/model_instance.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/object_framework/approach.h"
#include "guest/stage_objects/part_array_enemy.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kTop{0x8039C6D0}, kBottom{0x8039C744}, kZero{0x8039C6D0};
constexpr Constant<f32> kMiddleY{0x8039C6D8}, kFallDown{0x8039C748}, kFallUp{0x8039C750}, kGravity{0x8039C74C};
constexpr Constant<f32> kSlowest{0x8039C718}, kFastest{0x8039C714}, kLeastSpin{0x8039C740}, kMostSpin{0x8039C714};
constexpr Constant<f32> kPartsToRest{0x8039C758}, kLeastPart{0x8039C75C}, kMostPart{0x8039C760};
constexpr Constant<f32> kLeastTurn{0x8039C764}, kMostTurn{0x8039C768};
constexpr Constant<f32> kFullTurn{0x8039C728}, kInnerRadius{0x8039C754}, kOuterRadius{0x8039C6F8};
constexpr Constant<f32> kUnit{0x8039C6E0}, kModelScale{0x8039C718};
constexpr u32 kEffectImages = 6;

bool is_outside(f32 y) { return y < kTop || y >= kBottom; }

// To the nearer of floor and ceiling.
void fall(be_f32& speed, f32 y) { approach_float(speed, y >= kMiddleY ? kFallDown : kFallUp, kGravity); }

Vec2 scatter() {
    f32 angle = random_generator->next_float(kZero, kFullTurn);
    f32 distance = random_generator->next_float(kInnerRadius, kOuterRadius);
    return turned({kZero, distance}, angle);
}

}  // namespace

GUEST_FUNCTION(800602B0, PartArrayEnemy::state_dying)
void PartArrayEnemy::state_dying() {
    if (fall_phase == kWhole) {
        start_fall();
        fall_phase = kFalling;
    }
    fly_head();
    heading += spin;
    position += velocity;
    if (phase == kWhole) {
        throw_parts();
        phase = kFalling;
    }
    fly_parts();
    show_parts();
    if (is_gone()) finish();
}

void PartArrayEnemy::start_fall() {
    f32 before = length(velocity);
    if (before != kZero) velocity = {velocity.x / before, velocity.y / before};
    velocity = velocity * random_generator->next_float(kSlowest, kFastest);
    spin = random_generator->next_float(kLeastSpin, kMostSpin);
}

void PartArrayEnemy::fly_head() {
    if (is_outside(position.y)) return head->hide();
    fall(velocity.y, position.y);
    if (random_generator->next_u32() & 3) return;
    Vec2 place = position + scatter() + velocity;
    owner->spawn_effect(kEffectImages, kFirstPuff + s32(random_generator->next_u32() % 3), place);
}

// Each goes on as it last moved, more or less; those at the end are slower.
void PartArrayEnemy::throw_parts() {
    for (u32 i : times(parts.size())) {
        Part& part = parts[i];
        part.model->set_speed(kZero);
        part.follows = 0;
        part.angle = part.model->get_rotation();
        f32 way = length(part.velocity);
        if (way == kZero) {
            part.model->hide();
            continue;
        }
        if (way >= kFastest) way = kFastest;
        f32 direction = angle_of(part.velocity);
        f32 share = random_generator->next_float(kLeastPart, kMostPart);
        way *= (kPartsToRest - f32(4 * i)) / kPartsToRest * share;
        direction += random_generator->next_float(kLeastTurn, kMostTurn);
        part.velocity = turned({kZero, -way}, direction);
        part.spin = random_generator->next_float(kLeastSpin, kMostSpin);
    }
}

void PartArrayEnemy::fly_parts() {
    for (Part& part : parts) {
        if (part.model->is_hidden()) continue;
        if (is_outside(part.position.y)) part.model->hide();
        else fall(part.velocity.y, part.position.y);
        part.position += part.velocity;
        part.angle += part.spin;
    }
}

void PartArrayEnemy::show_parts() {
    for (Part& part : parts) {
        part.model->set_position(part.position);
        part.model->set_rotation(part.angle);
    }
    for (Part& part : parts) {
        if (part.model->is_hidden() || random_generator->next_u32() & 15) continue;
        owner->push_effect(make_explosion(owner, part.position + scatter(), kExplosion, kUnit, kModelScale));
    }
}

bool PartArrayEnemy::is_gone() {
    if (!head->is_hidden()) return false;
    for (const Part& part : parts)
        if (!part.model->is_hidden()) return false;
    return true;
}
