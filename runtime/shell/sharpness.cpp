#include "sharpness.h"

#include "runtime/core/log.h"

#include <algorithm>

void Sharpness::judge(bool late, s32 wanted) {
    constexpr s32 kLate = 9;  // against 1 for a frame in time: one in ten may be late
    constexpr s32 kTooMuch = 30 * kLate, kOnTrial = kTooMuch - 6 * kLate;

    strain = late ? strain + kLate : std::max(strain - 1, 0);
    ++calm;
    if (strain >= kTooMuch) {
        strain = calm = 0;
        if (s32 times = std::min(most, wanted); times > 1) {
            most = times - 1;
            log_line("[gx] too many late frames: drawn at %d times the console's size", most);
        }
    } else if (calm >= patience) {
        calm = 0;
        if (most < wanted) {
            ++most;
            strain = kOnTrial;
            patience *= 4;
        } else {
            patience = kMinute;
        }
    }
}
