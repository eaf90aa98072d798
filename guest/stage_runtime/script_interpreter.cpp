/*
 * Runs a stage script record by record until a command asks to pause or the script is done. update
 * hands the current record to execute, which looks the command number up in a table of addresses,
 * unpacks the parameters for the matching command and returns its Flow; update then moves current
 * accordingly. Because current outlives the call, the next update resumes at the record where this
 * one stopped or at the one after it. Errors go through fail, which reports the record and ends
 * the script.
 */
#include "guest/display/draw_object.h"
#include "guest/platform/os.h"
#include "guest/stage_runtime/stage_script.h"

#include <bit>

constexpr Table<be_u32> kCommands{0x80242038};  // by number: which of the cases below it is
constexpr u32 kCommandCount = 76;
constexpr s32 kMoveBy = 8, kIfStageValue = 45, kIfNumber = 46;  // these share a case with others

constexpr Constant<f32> kUsual{0x8039CAB8}, kUnset{0x8039CABC};

// No script does as much in one frame: it has lost its way.
constexpr u32 kMostRecords = 10'000;

// Parameters are stored as whole numbers, so a real one is read from its bit pattern: 0x3F800000
// gives 1.0, not a converted integer.
static f32 real(s32 bits) { return std::bit_cast<f32>(bits); }

f32 StageScript::rate(s32 bits) { return real(bits) == kUnset ? f32(kUsual) : real(bits); }

GUEST_FUNCTION(8006C5F0, StageScript::update)
void StageScript::update() {
    for (u32 executed = 0; !done; ++executed, irq_check()) {
        // Exactly 10,000 records may run in one update; the count starts afresh with each call, so
        // long scripts that pause are unaffected.
        if (executed == kMostRecords) {
            fail("runs on and on");
            return;
        }
        switch (execute(*current)) {
        case kNext: current = current + 1; break;
        // current already points at the target, and stepping on would skip it.
        case kJumped: break;
        case kStay: return;
        // The step comes before the pause, or the next update would run the same record again.
        case kNextFrame: current = current + 1; return;
        }
    }
}

StageScript::Flow StageScript::execute(const StageRecord& r) {
    // The unsigned test covers negative numbers as well: -1 and 76 both give 0, which falls to the
    // default.
    switch (u32(r.command) < kCommandCount ? u32(kCommands[r.command]) : 0) {
    case 0x8006C784: return cmd_wait_frames(r.param1);
    case 0x8006C71C: return cmd_wait_scroll(r.param1);
    case 0x8006C760: return cmd_wait_no_live();
    case 0x8006E46C: return kNextFrame;  // cmd_yield
    case 0x8006C880:
    case 0x8006C88C:
    case 0x8006DAAC: return kNext;  // cmd_nop
    case 0x8006C7D4: return cmd_loop_begin(r.param1);
    case 0x8006C7EC: return cmd_loop_end();
    case 0x8006E0D4: return jump_to(r.param1);  // cmd_goto
    case 0x8006E204: return cmd_call(r.param1);
    case 0x8006E23C: return cmd_return();
    case 0x8006E2BC: return cmd_set_var(r.param1, r.param2);
    case 0x8006E0EC: return cmd_if_compare(r.param1, first_operand(r), r.param3, r.param4);
    case 0x8006DC90: return cmd_if_event_bit(r.param1, r.param2);
    case 0x8006E25C: return cmd_if_button(r.param1, r.param2);
    case 0x8006C868: return cmd_end();

    case 0x8006CA54: return cmd_create_model(r.param1, r.param2, r.param3);
    case 0x8006D14C: return cmd_create_sprite(r.param1, r.param2, r.param3);
    case 0x8006D8A0: return cmd_create_rect(r.param1, r.param2, {r.param3, r.param4}, {r.param5, r.param6});
    case 0x8006D378: return cmd_create_text(r.param1, r.param2, r.param3, r.param4 != 0);
    case 0x8006D45C: return cmd_create_wide_text(r.param1, r.param2, r.param3, rate(r.param4));
    case 0x8006D5EC: return cmd_create_localised_text(r.param1, r.param2, r.param3, rate(r.param4));
    case 0x8006D0A4: return cmd_delete_slot(r.param1);
    case 0x8006CBE0:
        // Several commands lead here; the flag is true for kMoveBy alone.
        return cmd_move_slot(r.param1, {r.param2, r.param3}, r.command == kMoveBy, r.param4, rate(r.param5));
    case 0x8006CE28: return cmd_scale_slot(r.param1, {r.param2, r.param3}, r.param4, rate(r.param5));
    case 0x8006CF28:
        // The first three colour bytes come from param4, param3 and param2, in reverse order, and
        // each keeps only its low 8 bits: 256 becomes 0.
        return cmd_colour_slot(r.param1, {u8(r.param4), u8(r.param3), u8(r.param2), u8(r.param5)}, r.param6);
    case 0x8006CB08: return cmd_start_slot_thread(r.param1, r.param2);
    case 0x8006CFD4: return cmd_play_animation(r.param1, r.param2, r.param3);
    // Read without rate, so the value that means unset elsewhere has no special meaning here.
    case 0x8006D054: return cmd_set_animation_speed(r.param1, real(r.param2));
    case 0x8006D0F0: return cmd_set_model_flag(r.param1, r.param2 != 0);
    case 0x8006CDD8: return cmd_wait_model(r.param1);
    case 0x8006D254: return cmd_set_sprite_rects(r.param1, {r.param2, r.param3}, {r.param4, r.param5});
    case 0x8006D2E8: return cmd_set_sprite_vector(r.param1, {r.param2, r.param3});
    case 0x8006D7EC: return cmd_fit_text(r.param1, r.param2);
    case 0x8006D798: return cmd_wait_text(r.param1);
    case 0x8006D98C: return cmd_move_bars(r.param1, r.param2, r.param3, rate(r.param4));

    case 0x8006C818: return cmd_set_scroll_speed(r.param1, r.param2);
    case 0x8006E3DC: return cmd_seek_stage({r.param1, r.param2});
    case 0x8006CA38: return cmd_seed_random(r.param1);
    case 0x8006DCD0: return cmd_clear_event_word();
    case 0x8006C850: return cmd_create_fixed(r);
    case 0x8006DAB8: return cmd_spawn_render_pass_object({r.param1, r.param2}, r.param3, r.param4);
    case 0x8006DC3C: return cmd_fade_map_layer(r.param1, u8(r.param2), r.param3);
    case 0x8006DC60: return cmd_change_map_layer(r.param1, r.param2, r.param3, r.param4);
    case 0x8006C898: return cmd_change_scenery();
    case 0x8006DCEC: return cmd_set_tile_source({r.param1, r.param2, r.param3, r.param4});
    case 0x8006DD18: return cmd_set_tile_dest({r.param1, r.param2});
    case 0x8006DD34: return cmd_paste_tiles(r.param1);
    case 0x8006E048: return cmd_clear_cells({r.param1, r.param2, r.param3, r.param4});

    case 0x8006E39C: return cmd_load_texture(r.param1, r.param2);
    case 0x8006E2E0: return cmd_load_localised_texture(r);
    case 0x8006DB50: return cmd_play_music(r.param1);
    case 0x8006DBC8: return cmd_fade_music(r.param1);
    case 0x8006DBEC: return cmd_play_listed_sound(r.param1);
    case 0x8006DC20: return cmd_stop_sound(r.param1);
    case 0x8006C9B4: return cmd_scroll_sound(r.param1, r.param2);
    default: return fail("has no such command");
    }
}

s32 StageScript::first_operand(const StageRecord& r) {
    switch (r.command) {
    case kIfStageValue: return stage_value(r.param2);
    case kIfNumber: return r.param2;
    // Other commands sharing the comparison have param2 ignored and compare 0.
    default: return 0;
    }
}

StageScript::Flow StageScript::jump_to(s32 record) {
    const StageRecord* target = record_at(record);
    if (!target) return fail("leads to no record");
    // Set only after the check, so that a failed jump is reported with the record that made it.
    current = target;
    return kJumped;
}

StageScript::Flow StageScript::fail(const char* problem) {
    const StageRecord& r = *current;
    // The record's index comes from its distance to records, so current must still point at the
    // failing record.
    OSReport("the script %s ends early: record %d (%d: %d %d %d %d) %s", path_of(&r), s32(&r - records), r.command,
             r.param1, r.param2, r.param3, r.param4, problem);
    end();
    return kStay;
}

void StageScript::end() {
    // done is what stops update; with finish_on_end unset, finish isn't called and later updates
    // run no records.
    done = 1;
    if (finish_on_end) finish();
}
