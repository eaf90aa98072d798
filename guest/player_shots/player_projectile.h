#pragma once

#include "guest/display/model_instance_b.h"
#include "guest/object_framework/simple_object.h"
#include "guest/player/weapon_lists.h"
#include "guest/player_shots/player_effect.h"

// What all that the player fires has in common: shots, missiles and their blasts, and bombs.
struct PlayerProjectile : SimpleObject {
    ModelInstance* add_animation(s32 animation, s32 mode, f32 speed, f32 scale);  // at its place
    ModelInstanceB* add_sprite(const ImageRect& image, f32 scale);
    f32 heading();  // in degrees: 0 is to the right

    // For this frame: whom it touches there is hit. The box is relative to the place.
    void add_attack(const Vec2i& place, const Rect& box, f32 strength);

    bool struck_hard() { return hit_kind == 1; }  // whether what it hit can't be harmed
    Vec2 random_hit_point();                      // where it and what it hit overlap
    u32 ground_at(const Vec2& point);             // as terrain_hit has it

    void spark(Vec2 place, bool hard, f32 scatter = kNoScatter);
    void end_at_ground(const Vec2& contact);  // which may change where it is touched
};

inline Vec2i truncated(const Vec2& v) { return {to_s32(v.x), to_s32(v.y)}; }
