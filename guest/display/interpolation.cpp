/*
 * Computes values that run along a power curve from a start to an end, and the actions that write
 * them into an object frame by frame. An action's update counts the steps, asks its interp for the
 * value through the virtual call, and stores it at the target. In turn, value passes the elapsed
 * part to curve, and Kind turns the result into the stored type.
 */
#include "guest/display/interpolation.h"

#include "runtime/core/convert.h"

#include <cmath>

namespace {

struct CurveNumbers {
    Constant<f32> zero, unit, half, two;
};

// All kinds compute with floats. Each has the numbers of the curve in a place of its own.
template<class I> struct Kind;
template<> struct Kind<ByteInterp> {
    static constexpr CurveNumbers kNumbers{{0x8039CED8}, {0x8039CEDC}, {0x8039CEE8}, {0x8039CEEC}};
    static u8 stored(f32 value) { return u8(to_s32(value)); }
};
template<> struct Kind<IntInterp> {
    static constexpr CurveNumbers kNumbers{{0x8039B830}, {0x8039B83C}, {0x8039B8A8}, {0x8039B848}};
    // Rounds to the nearest whole number, by default with ties to the even one: 62.5 becomes 62.
    static s32 stored(f32 value) { return to_s32(std::nearbyint(value)); }
};
template<> struct Kind<ValueInterp> {
    static constexpr CurveNumbers kNumbers{{0x8039BCE0}, {0x8039BCE4}, {0x8039BCFC}, {0x8039BCF0}};
    static f32 stored(f32 value) { return value; }
};
template<> struct Kind<Vec2Interp> {
    static constexpr CurveNumbers kNumbers{{0x8039B6C0}, {0x8039B6BC}, {0x8039B738}, {0x8039B6B8}};
    static Vec2 stored(Vec2 value) { return value; }
};

f32 power(f32 base, f32 exponent) { return f32(std::pow(f64(base), f64(exponent))); }

// Halfway from 0 to 100, an exponent of 2 gives 25 and -2 gives 75. Zero takes the second branch,
// where the power is 1 even at the end, so the value stays at the start.
template<class V> V one_sided(const CurveNumbers& numbers, V from, V to, f32 part, f32 exponent) {
    if (exponent > numbers.zero) return from + (to - from) * power(part, exponent);
    return to - (to - from) * power(numbers.unit - part, -exponent);
}

}  // namespace

template<class T, Address table>
void Interp<T, table>::construct(Argument start_, Argument end_, s32 frames_, f32 exponent_, u8 two_sided_) {
    vtable = kTable;
    start = start_;
    end = end_;
    elapsed = 0;
    // Prevents a division by zero in value; the end is then reached in one step.
    frames = frames_ == 0 ? 1 : u32(frames_);
    exponent = exponent_;
    two_sided = two_sided_;
}

template<class T, Address table> Native<T> Interp<T, table>::value() {
    return curve(f32(elapsed) / f32(frames), start, end, exponent, two_sided);
}

template<class T, Address table>
Native<T> Interp<T, table>::curve(f32 part, Argument start, Argument end, f32 exponent, s32 two_sided) {
    using Kind = Kind<Interp>;
    using Number = std::conditional_t<std::is_arithmetic_v<Value>, f32, Value>;
    constexpr CurveNumbers numbers = Kind::kNumbers;

    Number from = Number(start), to = Number(end);
    if (!two_sided) return Kind::stored(one_sided(numbers, from, to, part, exponent));

    // Brought to the stored type first, so that both halves meet in the same value.
    Value middle = Kind::stored((from + to) * numbers.half);
    if (part == numbers.half) return middle;
    if (part < numbers.half)
        return Kind::stored(one_sided(numbers, from, Number(middle), numbers.two * part, exponent));
    // The opposite sign makes the second half slow down where the first gathered speed: for floats
    // from 0 to 100 with exponent 2, a quarter of the way gives 12.5 and three quarters 87.5.
    // IntInterp keeps the sign and gives 62 at three quarters.
    f32 second_exponent = std::is_same_v<Interp, IntInterp> ? exponent : -exponent;
    return Kind::stored(one_sided(numbers, Number(middle), to, numbers.two * (part - numbers.half), second_exponent));
}

template<class I, Address table>
void InterpActionOf<I, table>::construct(typename I::Stored* target_, const I& interp_, s32 delay_) {
    TaskNode::construct(kTable);
    interp = interp_;
    target = target_;
    delay = delay_;
}

template<class I, Address table> void InterpActionOf<I, table>::update() {
    if (delay != 0) {
        --delay;
        return;
    }
    // Counted before the value is taken, so with 4 frames the parts are 0.25, 0.5, 0.75 and 1.
    interp.elapsed = std::min(interp.elapsed + 1, u32(interp.frames));
    *target = interp.template call<typename I::vt::value>();
    if (interp.elapsed >= interp.frames) finish();
}

// The templates are defined in this file, so a new kind needs its own lines here and a Kind of its
// own above.
template struct Interp<u8, ByteInterp::kTable>;
template struct Interp<be_s32, IntInterp::kTable>;
template struct Interp<be_f32, ValueInterp::kTable>;
template struct Interp<Vec2, Vec2Interp::kTable>;
template struct InterpActionOf<ByteInterp, ByteInterpAction::kTable>;
template struct InterpActionOf<IntInterp, IntInterpAction::kTable>;
template struct InterpActionOf<ValueInterp, ValueInterpAction::kTable>;
template struct InterpActionOf<Vec2Interp, InterpAction::kTable>;

GUEST_FUNCTION(800ABB20, ByteInterp::value)
GUEST_FUNCTION(800ABA90, ByteInterpAction::update)
GUEST_FUNCTION(8001C1F0, IntInterp::value)
GUEST_FUNCTION(8001C160, IntInterpAction::update)
GUEST_FUNCTION(8004ED00, ValueInterp::curve)
GUEST_FUNCTION(8004EE80, Vec2Interp::curve)
GUEST_FUNCTION(8004F360, ValueInterp::construct)
GUEST_FUNCTION(800349C0, ValueInterp::value)
GUEST_FUNCTION(8004F3A0, ValueInterpAction::construct)
GUEST_FUNCTION(80034930, ValueInterpAction::update)
GUEST_FUNCTION(80034B70, TaskNode::destroy)
GUEST_FUNCTION(800150A0, Vec2Interp::construct)
GUEST_FUNCTION(80018230, Vec2Interp::value)
GUEST_FUNCTION(80015100, InterpAction::construct)
GUEST_FUNCTION(80018190, InterpAction::update)
