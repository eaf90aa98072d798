#include "sharpness.h"

#include "runtime/core/log.h"

#include <algorithm>
#include <utility>

void Sharpness::judge(bool late, s32 wanted) {
    constexpr s32 kLate = 9;  // against 1 for a frame in time: one in ten may be late
    constexpr s32 kTooMuch = 30 * kLate, kOnTrial = kTooMuch - 6 * kLate;
    constexpr s32 kLongestPatience = 64 * kMinute;

    strain = late ? strain + kLate : std::max(strain - 1, 0);
    ++calm;
    if (strain >= kTooMuch) {
        strain = calm = 0;
        if (std::exchange(was_raised, false)) patience = std::min(patience * 4, kLongestPatience);
        if (s32 times = std::min(most, wanted); times > 1) {
            most = times - 1;
            log_line("[gx] too many late frames: drawn at %d times the console's size", most);
        }
    } else if (calm >= patience) {
        calm = 0;
        was_raised = most < wanted;
        if (was_raised) {
            ++most;
            strain = kOnTrial;
        } else {
            patience = kMinute;
        }
    }
}
