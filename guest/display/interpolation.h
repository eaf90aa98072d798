#pragma once

#include "guest/kernel/heap.h"
#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"

// Values that move from one to another over a number of frames, and the actions that write them into an object:
//     actions.append(make_tween(&position, kMiddle, 90, kCurve));

// The value follows a power curve. A positive exponent above 1 gathers speed, a negative one below -1 slows down; 0
// never leaves the start. The first value written is one step away from the start, the last one is the end.
template<class T, Address table> struct Interp : Object {
    static constexpr Address kTable = table;

    using Stored = T;
    using Value = Native<T>;
    using Argument = std::conditional_t<std::is_class_v<Value>, const Value&, Value>;

    struct vt {
        using value = Slot<8, Value()>;
    };

    T start, end;
    be_u32 elapsed, frames;
    be_f32 exponent;
    u8 two_sided;  // two mirrored curves that meet in the middle

    Interp() = default;
    Interp(Argument start_, Argument end_, s32 frames_, f32 exponent_, u8 two_sided_ = 0) {
        construct(start_, end_, frames_, exponent_, two_sided_);
    }

    void construct(Argument start, Argument end, s32 frames, f32 exponent, u8 two_sided);
    Value value();

    // The curve by itself; the part goes from 0 to 1.
    static Value curve(f32 part, Argument start, Argument end, f32 exponent, s32 two_sided = 0);
};

template<class I, Address table> struct InterpActionOf : TaskNode {
    static constexpr Address kTable = table;

    I interp;
    Ptr<typename I::Stored> target;
    be_s32 delay;  // frames before the first step

    void construct(typename I::Stored* target, const I& interp, s32 delay);
    void update();
};

using ByteInterp = Interp<u8, 0x802464AC>;
using IntInterp = Interp<be_s32, 0x8023E114>;
using ValueInterp = Interp<be_f32, 0x8023F10C>;
using Vec2Interp = Interp<Vec2, 0x8023D294>;
static_assert(sizeof(ByteInterp) == 24 && sizeof(IntInterp) == 28 && sizeof(ValueInterp) == 28 &&
              sizeof(Vec2Interp) == 36);

using ByteInterpAction = InterpActionOf<ByteInterp, 0x80246470>;
using IntInterpAction = InterpActionOf<IntInterp, 0x8023E0E0>;
using ValueInterpAction = InterpActionOf<ValueInterp, 0x8023F0D8>;
using InterpAction = InterpActionOf<Vec2Interp, 0x8023D250>;
static_assert(sizeof(ByteInterpAction) == 48 && sizeof(IntInterpAction) == 52 && sizeof(ValueInterpAction) == 52 &&
              sizeof(InterpAction) == 60);

// From what the value is when this is called. One that starts elsewhere:
//     create<ValueInterpAction>(&reach, ValueInterp(kFar, kNear, 20, kCurve), 0)
inline ValueInterpAction* make_tween(be_f32* value, f32 to, s32 frames, f32 exponent, s32 delay = 0, u8 two_sided = 0) {
    return create<ValueInterpAction>(value, ValueInterp(*value, to, frames, exponent, two_sided), delay);
}
inline InterpAction* make_tween(Vec2* value, Vec2 to, s32 frames, f32 exponent, s32 delay = 0, u8 two_sided = 0) {
    return create<InterpAction>(value, Vec2Interp(*value, to, frames, exponent, two_sided), delay);
}
inline IntInterpAction* make_tween(be_s32* value, s32 to, s32 frames, f32 exponent, s32 delay = 0, u8 two_sided = 0) {
    return create<IntInterpAction>(value, IntInterp(*value, to, frames, exponent, two_sided), delay);
}
