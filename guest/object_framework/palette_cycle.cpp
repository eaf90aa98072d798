/*
 * Steps a phase through a cycle and folds its second half back, so that the colour tables run up
 * and then down without a jump. advance moves the phase, and current_palette only reads it.
 */
#include "guest/object_framework/palette_cycle.h"

#include "guest/data/palette_manager.h"
#include "guest/object_framework/angles.h"
#include "runtime/core/convert.h"

namespace {

constexpr Constant<f32> kStart{0x8039B908};
constexpr Constant<f32> kPeriod{0x8039B90C};
constexpr u32 kTables = 32;

}  // namespace

GUEST_FUNCTION(8001DC30, PaletteCycle::construct)
void PaletteCycle::construct(s32 base_, f32 step_) {
    TaskNode::construct(kTable);
    base = base_;
    phase = kStart;
    step = step_;
}

GUEST_FUNCTION(8001DCC0, PaletteCycle::advance)
void PaletteCycle::advance() { phase = wrapped_below(phase + step, kPeriod); }

GUEST_FUNCTION(8001DC60, PaletteCycle::current_palette)
const be_u16* PaletteCycle::current_palette() {
    if (base < 0) return nullptr;
    u32 table = to_u32(phase);
    // The way back: 32 gives 31 again, and 63 gives 0.
    if (table >= kTables) table = 2 * kTables - 1 - table;
    return palette_manager->convert(base + table);
}

s32 next_palette_step(be_s32& frame) {
    frame = (frame + 1) % (4 * kTables);
    // Frames 2 and 3 both give table 1; frame 64 gives 32, which folds to 31.
    s32 table = frame / 2;
    return table < s32(kTables) ? table : 2 * s32(kTables) - 1 - table;
}
