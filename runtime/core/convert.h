#pragma once

#include "types.h"

// Conversions as the guest's processor does them: truncating, saturating, defined for every input.

constexpr s32 to_s32(f64 x) {
    if (x != x || x <= -2147483648.0) return s32(0x80000000);
    return x >= 2147483647.0 ? 0x7FFFFFFF : s32(x);
}

constexpr u32 to_u32(f64 x) {
    if (!(x > 0)) return 0;
    return x >= 4294967295.0 ? 0xFFFFFFFF : u32(x);
}

constexpr s16 to_s16(f64 x) { return s16(to_s32(x)); }  // the low half of the word
