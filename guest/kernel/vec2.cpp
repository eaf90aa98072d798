/*
 * Computes lengths, floors, sums and a few float functions for points and rectangles, mostly as
 * thin functions around the operators of Vec2 so that guest addresses can lead to them.
 */
#include "guest/kernel/vec2.h"

#include <cmath>

// The squares are summed first; the root is then taken in f64 and rounded to f32.
f32 length(const Vec2& v) { return f32(std::sqrt(f64(v.x * v.x + v.y * v.y))); }

// Rounds down, not towards zero: -0.5 becomes -1, where a plain cast would give 0.
GUEST_FUNCTION(8004CE90, floored)
Vec2i floored(const Vec2& v) { return {to_s32(std::floor(v.x)), to_s32(std::floor(v.y))}; }

namespace {

void vec2_add_in_place(Vec2* a, const Vec2* b) { *a += *b; }
Vec2 vec2_sub(const Vec2* a, const Vec2* b) { return *a - *b; }
Vec2 vec2_scale(const Vec2* v, f32 k) { return *v * k; }
Vec2 vec2_from_int_pair(const Vec2i* pair) { return Vec2(*pair); }
void copy_int_pair(Vec2i* target, const Vec2i* source) { *target = *source; }
void rect_set(Rect* target, s32 left, s32 top, s32 right, s32 bottom) { *target = {left, top, right, bottom}; }

f32 float_sin(f32 x) { return f32(std::sin(f64(x))); }
f32 float_atan2(f32 y, f32 x) { return f32(std::atan2(f64(y), f64(x))); }
f32 float_sqrt(f32 x) { return f32(std::sqrt(f64(x))); }

}  // namespace

GUEST_FUNCTION(80014D50, vec2_add_in_place)
GUEST_FUNCTION(80015170, vec2_sub)
GUEST_FUNCTION(800151B0, vec2_scale)
GUEST_FUNCTION(80014D80, vec2_from_int_pair)
GUEST_FUNCTION(8004EC70, copy_int_pair)
GUEST_FUNCTION(8004CF00, rect_set)
GUEST_FUNCTION(8004CE60, float_sin)
GUEST_FUNCTION(8004ECD0, float_atan2)
GUEST_FUNCTION(8004ECA0, float_sqrt)

GUEST_FUNCTION(80012950, vec2_add)
Vec2 vec2_add(const Vec2* a, const Vec2* b) { return *a + *b; }

GUEST_FUNCTION(80012990, vec2_set)
void vec2_set(Vec2* target, f32 x, f32 y) { *target = {x, y}; }

// One function serves two guest addresses; it hands target back as its result.
GUEST_FUNCTION(80012CB0, vec2_copy)
GUEST_FUNCTION(80013B00, vec2_copy)
Vec2* vec2_copy(Vec2* target, const Vec2* source) {
    *target = *source;
    return target;
}
