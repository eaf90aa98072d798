/*
 * Carries out the script commands that wait, loop, call and branch, and looks up the values that
 * branches test. A command answers with a Flow: kNext steps on, kJumped means that the command has
 * set current itself, kNextFrame steps on but pauses until the next update, and kStay leaves the
 * same record to run again then. The loop, the call stack and current hold the state between
 * commands.
 */
#include "guest/data/game_params.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_points.h"
#include "guest/stage_runtime/stage_script.h"
#include "runtime/core/convert.h"

#include <algorithm>

constexpr Table<be_u32> kButtons{0x80230C88};
constexpr u32 kButtonCount = 3;

constexpr Table<be_u32> kStageValues{0x802421A0};  // by selector: which of the cases below it is
constexpr u32 kStageValueCount = 16, kFirstVariable = 7;

StageScript::Flow StageScript::cmd_wait_frames(s32 frames) {
    // Runs once and leaves the waiting to the appended action, unlike the waits below, which are
    // executed again each update until they pass. A negative count becomes 0.
    actions.append(wait(std::max(frames, 0)));
    return kNextFrame;
}

StageScript::Flow StageScript::cmd_wait_scroll(s32 x) {
    return owner && to_s32(owner->stage_map()->scroll.x) < x ? kStay : kNext;
}

StageScript::Flow StageScript::cmd_wait_no_live() { return owner && owner->large_objects != 0 ? kStay : kNext; }

// Loops don't nest. The body runs at least once.
StageScript::Flow StageScript::cmd_loop_begin(s32 passes) {
    loop_count = passes;
    loop_start = current + 1;
    return kNext;
}

StageScript::Flow StageScript::cmd_loop_end() {
    // A count of 3 jumps back at 3 and 2 and goes on at 1, so the body runs three times; 0 or 1
    // gives one pass.
    if (loop_count > 1) {
        --loop_count;
        current = loop_start;
        return kJumped;
    }
    loop_count = 0;
    loop_start = nullptr;
    return kNext;
}

StageScript::Flow StageScript::cmd_call(s32 record) {
    // The unsigned comparison turns down a negative depth too, before the stack is written.
    if (u32(call_depth) >= kDeepestCall) return fail("calls too deep");
    call_stack[call_depth++] = current + 1;
    return jump_to(record);
}

StageScript::Flow StageScript::cmd_return() {
    if (call_depth == 0) return fail("returns from no call");
    current = call_stack[--call_depth];
    return kJumped;
}

StageScript::Flow StageScript::cmd_set_var(u32 variable, s32 value) {
    if (variable < kVariables) vars[variable] = value;
    return kNext;
}

static bool compare(s32 a, s32 relation, s32 b) {
    switch (relation) {
    case 1: return a == b;
    case 2: return a != b;
    case 3: return a >= b;
    case 4: return a > b;
    case 5: return a <= b;
    case 6: return a < b;
    default: return false;
    }
}

StageScript::Flow StageScript::cmd_if_compare(s32 record, s32 a, s32 relation, s32 b) {
    return compare(a, relation, b) ? jump_to(record) : kNext;
}

StageScript::Flow StageScript::cmd_if_event_bit(u32 bit, s32 record) {
    // Bits 32 to 63 count as unset, so they can't stand for bits 0 to 31: 40 is refused where the
    // mask alone would test 8.
    bool there = owner && !(bit & 32) && owner->event_word >> (bit & 31) & 1;
    return there ? jump_to(record) : kNext;
}

StageScript::Flow StageScript::cmd_if_button(s32 record, u32 button) {
    return controls && button < kButtonCount && controls->held & kButtons[button] ? jump_to(record) : kNext;
}

StageScript::Flow StageScript::cmd_end() {
    end();
    return kStay;
}

// Where the player comes back: 2 for the stage's first point, 0 for none of them.
static s32 restart_number(PlayStage* stage) {
    u32 index = stage->stage - 1;
    // Stage 0 wraps to the largest index and is turned away here.
    if (index >= std::min(kStages, stage_point_table->size())) return 0;
    s32 x = to_s32(stage->restart_point.x), number = 2;
    for (StagePoint& point : stage_point_table.get()[index]) {
        if (point.x == x) return number;
        ++number;
    }
    return 0;
}

GUEST_FUNCTION(8006EB20, StageScript::stage_value)
s32 StageScript::stage_value(u32 selector) {
    switch (selector < kStageValueCount ? u32(kStageValues[selector]) : 0) {
    case 0x8006EB4C: return owner ? to_s32(owner->stage_map()->scroll.x) : 0;
    case 0x8006EB74: return owner ? owner->loop_level() + 1 : 0;
    case 0x8006EB94: return owner ? s32(owner->map_choice) : 0;
    case 0x8006EBB0: return game_params->ship_kind;
    case 0x8006EBC0: return owner ? restart_number(owner) : 0;
    // Selector 7 reads variable 0 and 9 reads variable 2; one below 7 would wrap and give 0.
    case 0x8006EC58: return selector - kFirstVariable < kVariables ? s32(vars[selector - kFirstVariable]) : 0;
    default: return 0;
    }
}
