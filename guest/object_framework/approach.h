#pragma once

#include "runtime/core/types.h"

// Moves a value towards a target by at most a step -> whether it is there.
bool approach_float(be_f32& value, f32 target, f32 step);

void clamp_float(be_f32& value, f32 low, f32 high);
