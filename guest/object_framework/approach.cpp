#include "guest/object_framework/approach.h"

#include "runtime/core/call.h"

// Written so that a target that is no number is reached at once.
GUEST_FUNCTION(80014FB0, approach_float)
bool approach_float(be_f32& value, f32 target, f32 step) {
    if (value == target) return true;
    bool down = target < value;
    if (step < (down ? value - target : target - value)) {
        value += down ? -step : step;
        return false;
    }
    value = target;
    return true;
}

// A value that is no number stays, and with the bounds the wrong way round the upper one holds.
GUEST_FUNCTION(80014F80, clamp_float)
void clamp_float(be_f32& value, f32 low, f32 high) {
    if (value > high) value = high;
    else if (value < low) value = low;
}
