/*
 * Spreads game updates over frames by a running balance: advance takes the rate off in each frame,
 * and a frame that is not skipped puts the full rate back. At half the full rate this settles to
 * one update in two frames.
 */
#include "guest/kernel/frame_timer.h"

#include "runtime/core/call.h"

namespace {

constexpr Constant<f32> kFullRate{0x8039CF40}, kStart{0x8039CF44}, kSkipAbove{0x8039CF48};

}  // namespace

GUEST_FUNCTION(800AFE20, FrameTimer::construct)
void FrameTimer::construct() {
    rate = kFullRate;
    accumulator = kStart;
    skip = 0;
    disabled = 0;
}

GUEST_FUNCTION(800AFE70, FrameTimer::set_rate)
void FrameTimer::set_rate(f32 rate_) { rate = rate_; }

GUEST_FUNCTION(800AFE40, FrameTimer::disable)
void FrameTimer::disable() { disabled = 1; }

GUEST_FUNCTION(800AFE50, FrameTimer::enable)
void FrameTimer::enable() { disabled = 0; }

GUEST_FUNCTION(800AFE60, FrameTimer::is_disabled)
u8 FrameTimer::is_disabled() { return disabled; }

// A disabled timer never skips, whatever advance decided last.
GUEST_FUNCTION(800AFEF0, FrameTimer::skip_update)
u8 FrameTimer::skip_update() { return disabled ? 0 : skip; }

GUEST_FUNCTION(800AFE80, FrameTimer::advance)
void FrameTimer::advance() {
    if (disabled) return;
    if (rate == kFullRate) {
        // Drops the balance left from a slower rate, so that the next slowdown starts afresh.
        accumulator = kStart;
        skip = 0;
        return;
    }
    accumulator -= rate;
    skip = accumulator > kSkipAbove;
    if (!skip) accumulator += kFullRate;
}
