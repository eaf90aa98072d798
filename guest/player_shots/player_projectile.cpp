/*
 * Gives projectiles their shared means to show themselves, attack, feel for ground and leave
 * sparks. Models are created at the projectile's current place, but don't follow it: the derived
 * classes set their position as they move. Attacks go to the common hit list as records that point
 * back to the projectile.
 */
#include "guest/player_shots/player_projectile.h"

#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

constexpr Constant<f32> kEdge{0x8039BB98};  // of an overlap, that sparks keep clear of

constexpr s32 kDrawKey = 25;

ModelInstance* PlayerProjectile::add_animation(s32 animation, s32 mode, f32 speed, f32 scale) {
    ModelInstance* model = add_model({0, animation, mode, speed, scale, kDrawKey});
    model->set_tint_source(owner);
    model->set_position(position);
    return model;
}

ModelInstanceB* PlayerProjectile::add_sprite(const ImageRect& image, f32 scale) {
    auto* sprite = create<ModelInstanceB>(image);
    sprite->set_tint_source(owner);
    sprite->set_scale(scale);
    sprite->set_key(kDrawKey);
    sprite->set_position(position);
    children.append(sprite);
    return sprite;
}

// As y grows downwards, a falling projectile has a positive heading: a velocity of 1, 1 gives 45
// degrees.
f32 PlayerProjectile::heading() { return degrees(std::atan2(f64(velocity.y), f64(velocity.x))); }

void PlayerProjectile::add_attack(const Vec2i& place, const Rect& box, f32 strength) {
    HitRecord record{this, kPlayerSide, kAttack, box + place, strength};
    hit_list->add(record);
}

Vec2 PlayerProjectile::random_hit_point() {
    // The edge is taken off at the bottom and the right, so that the spark stays inside the
    // overlap.
    f32 y = random_generator->next_float(f32(hit_rect.top), f32(hit_rect.bottom) - kEdge);
    f32 x = random_generator->next_float(f32(hit_rect.left), f32(hit_rect.right) - kEdge);
    return {x, y};
}

u32 PlayerProjectile::ground_at(const Vec2& point) { return owner->stage_map()->hit_test(floored(point), 1); }

void PlayerProjectile::spark(Vec2 place, bool hard, f32 scatter) { spawn_player_effect(owner, place, hard, scatter); }

void PlayerProjectile::end_at_ground(const Vec2& contact) {
    // The ground is struck first, because its answer chooses the colours: ground that didn't
    // change counts as hard. The spark appears at the projectile's position, not at the contact.
    bool changed = owner->stage_map()->strike_ground(contact) != 0;
    spark(position, !changed);
    finish();
}
