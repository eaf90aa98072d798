/*
 * Converts between directions and angles, turns vectors and boxes, and steers an angle towards a
 * direction. steer_angle turns the up vector by the current angle to get a nose, and bearing
 * compares that with the wanted direction: the dot product gives the size of the turn, the cross
 * product its side.
 */
#include "guest/object_framework/angles.h"

#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039B908}, kUnit{0x8039B910}, kMinusUnit{0x8039B914};
constexpr Constant<f32> kQuarterTurn{0x8039B924}, kHalfTurn{0x8039B918}, kThreeQuarterTurn{0x8039B928};
constexpr Constant<f32> kPi{0x8039B91C};
constexpr Constant<f32> kSmallestTurn{0x8039B910};

}  // namespace

GUEST_FUNCTION(8004CF20, degrees)
f32 degrees(f64 radians) { return kHalfTurn * f32(radians) / kPi; }

// atan2 counts from the right, so a quarter turn is added to make up 0: (0, -1) gives -90 + 90 =
// 0. The result isn't wrapped; left, (-1, 0), gives 270.
f32 angle_of(const Vec2& direction) { return degrees(std::atan2(f64(direction.y), f64(direction.x))) + kQuarterTurn; }

Vec2 turned(const Vec2& v, f32 angle) {
    // Sine and cosine of these angles are not exact in floating point, so the quarter turns only
    // swap and negate.
    if (angle == kQuarterTurn) return {-v.y, v.x};
    if (angle == kHalfTurn) return {-v.x, -v.y};
    if (angle == kThreeQuarterTurn) return {v.y, -v.x};
    f32 radians = kPi * angle / kHalfTurn;
    f32 c = f32(std::cos(f64(radians))), s = f32(std::sin(f64(radians)));
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

Rect turned_box(const Rect& box, f32 angle) {
    // Turning can swap the sides, so they are sorted again: 0, 0, 10, 4 turned by 90 has its
    // corners at (0, 0) and (-4, 10) and becomes -4, 0, 0, 10.
    Vec2 a = turned({f32(box.left), f32(box.top)}, angle), b = turned({f32(box.right), f32(box.bottom)}, angle);
    auto [left, right] = std::minmax({f32(a.x), f32(b.x)});
    auto [top, bottom] = std::minmax({f32(a.y), f32(b.y)});
    return {to_s32(left), to_s32(top), to_s32(right), to_s32(bottom)};
}

f32 wrapped_below(f32 value, f32 period) {
    while (value >= period && value - period != value) value -= period;
    return value;
}

GUEST_FUNCTION(80020160, wrap_angle)
f32 wrap_angle(f32 angle) {
    angle = wrapped_below(angle, kFullTurn);
    while (angle < kZero && angle + kFullTurn != angle) angle += kFullTurn;
    return angle;
}

// Rounding can bring the product of two equal directions above 1, where they have no angle between them. Recordings of
// the first version count on what came of that.
GUEST_FUNCTION(8001E190, angle_between_directions)
f32 angle_between_directions(SimpleObject* object, const Vec2& a, const Vec2& b) {
    f32 product = dot(a, b);
    if (object->owner->plays_by_current_rules()) {
        if (product > kUnit) product = kUnit;
        else if (product < kMinusUnit) product = kMinusUnit;
    }
    return degrees(std::acos(f64(product)));
}

Bearing bearing(SimpleObject* object, const Vec2& nose, Vec2 direction) {
    f32 distance = length(direction);
    // A zero direction stays zero instead of being divided by zero; its product of 0 then counts
    // as a quarter turn, with side 0.
    if (distance != kZero) direction = {direction.x / distance, direction.y / distance};
    return {angle_between_directions(object, nose, direction), nose.x * direction.y - nose.y * direction.x};
}

GUEST_FUNCTION(8001F810, steer_angle)
bool steer_angle(SimpleObject* object, be_f32& angle, const Vec2& direction, f32 max_step) {
    auto [remaining, cross] = bearing(object, turned({kZero, kMinusUnit}, angle), direction);
    f32 side = cross > kZero ? 1 : -1;
    // A remaining angle that is no number fails this test, so the angle moves by a whole step.
    // With angle 0, a target to the right and a step of 3, remaining is 90 and cross is 1: the
    // angle becomes 3.
    if (remaining <= max_step) {
        if (!(remaining < kSmallestTurn)) angle += side * remaining;
        return true;
    }
    angle += side * max_step;
    return false;
}
