#pragma once

#include "runtime/core/types.h"

// A value that moves evenly to another one.
struct Ramp {
    f32 value, target, step;
    u32 left;

    void set(f32 to) { value = target = to, left = 0; }
    void move(f32 to, u32 steps) {
        if (steps == 0) return set(to);
        target = to, step = (to - value) / f32(steps), left = steps;
    }
    f32 next() {
        if (left) value = --left ? value + step : target;
        return value;
    }
};
