#pragma once

#include "guest/kernel/vec2.h"

// The game's angles are in degrees and grow clockwise; 0 points up.

f32 angle_of(const Vec2& direction);
f32 wrap_angle(f32 angle);  // into [0, 360)
Vec2 turned(const Vec2& v, f32 angle);  // exact for quarter turns
