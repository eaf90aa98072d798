#pragma once

#include "guest/kernel/vec2.h"

struct SimpleObject;

// The game's angles are in degrees and grow clockwise; 0 points up.

constexpr Constant<f32> kFullTurn{0x8039B920};

f32 degrees(f64 radians);
f32 angle_of(const Vec2& direction);
Vec2 turned(const Vec2& v, f32 angle);        // exact for quarter turns
Rect turned_box(const Rect& box, f32 angle);  // about the origin: it spans the same two corners
f32 wrap_angle(f32 angle);                    // into [0, 360)

// Turns an angle towards a direction by at most a step -> whether it points there now.
//     if (steer_angle(this, heading, player->position - position, 3)) fire();
bool steer_angle(SimpleObject* object, be_f32& angle, const Vec2& direction, f32 max_step);
f32 angle_between_directions(SimpleObject* object, const Vec2& a, const Vec2& b);  // both of length 1

// Where something lies from a nose of length 1.
struct Bearing {
    f32 angle;  // between the two
    f32 side;   // above 0: the nose has to turn clockwise
};
Bearing bearing(SimpleObject* object, const Vec2& nose, Vec2 direction);

// Takes the period off until the value lies below it, or until the value is too large to change.
f32 wrapped_below(f32 value, f32 period);
