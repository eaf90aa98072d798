#pragma once

#include "runtime/core/call.h"
#include "runtime/core/convert.h"

// A point or an offset on the screen or in the stage.
struct Vec2 {
    be_f32 x, y;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, f32 k) { return {a.x * k, a.y * k}; }
    friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
    friend f32 dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
};
static_assert(sizeof(Vec2) == 8);

f32 length(const Vec2& v);

// The same in whole units: pixels, or cells of the stage map.
struct Vec2i {
    be_s32 x, y;

    explicit operator Vec2() const { return {f32(x), f32(y)}; }
    friend Vec2i operator+(Vec2i a, Vec2i b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2i operator-(Vec2i a, Vec2i b) { return {a.x - b.x, a.y - b.y}; }
};
static_assert(sizeof(Vec2i) == 8);

Vec2i floored(const Vec2& v);

// Edges in whole units.
struct Rect {
    be_s32 left, top, right, bottom;

    static Rect around(Vec2i centre, s32 half_width, s32 half_height) {
        return Rect{-half_width, -half_height, half_width, half_height} + centre;
    }
    friend Rect operator+(const Rect& box, Vec2i by) {
        f64 x = by.x, y = by.y;  // may lie at the end of the numbers
        return {to_s32(box.left + x), to_s32(box.top + y), to_s32(box.right + x), to_s32(box.bottom + y)};
    }
};
static_assert(sizeof(Rect) == 16);

// The same operations as functions, for calls through guest addresses.
Vec2 vec2_add(const Vec2* a, const Vec2* b);
void vec2_set(Vec2* target, f32 x, f32 y);
Vec2* vec2_copy(Vec2* target, const Vec2* source);

// Many source files have one pair of constants that their static initialiser puts together:
//     GUEST_FUNCTION(8003C7D0, pair_static_init<0x8039A6F8, 0x8039BF60, 0x8039BF18>)
template<Address pair, Address x, Address y> void pair_static_init() {
    *at<Vec2>(pair) = {*at<be_f32>(x), *at<be_f32>(y)};
}
