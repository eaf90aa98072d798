/*
 * Offers the loops, stages and start points the player has reached and writes the choice into
 * answer. The cursor's positions are kept in rows: row 0 is the loop, the last is the way back,
 * and those between are stages, so a row's number is also its stage's number. Turning to another
 * loop builds the texts and rows anew from the saved progress. At each step update reads the
 * buttons and moves the cursor, changes the loop or confirms.
 */
#include "guest/menus/stage_select_page.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/menus/input_repeater.h"
#include "guest/menus/menu_items.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_setup.h"
#include "guest/stage_play/stage_points.h"

#include <algorithm>

namespace {

constexpr Text kTitle{0x80244A98}, kLoopFormat{0x80244AA8}, kStageFormat{0x80244AB8}, kBack{0x80398EC0};
constexpr Constant<f32> kLoopCursorX{0x8039CE24}, kLoopCursorY{0x8039CD9C};

constexpr s32 kLeft = 104, kPointsLeft = 248, kPointWidth = 48;
constexpr s32 kLoopY = 128, kStagesY = 160, kLineHeight = 24, kBackY = 304;

constexpr u32 kLastOfferedLoop = 2, kLastLoop = 29;
constexpr u32 kHoldFrames = 300;

// Loops count from 0. Below the normal difficulty there is just loop 0. Otherwise a player who
// reached loop 7 is offered 0 to 2, or 0 to 7 once more_pages is set.
u32 find_last_loop() {
    if (save_data->difficulty < s32(kNormalGame)) return 0;
    if (save_data->more_pages) return std::clamp<u32>(save_data->reached_loop, kLastOfferedLoop, kLastLoop);
    return std::min<u32>(save_data->reached_loop, kLastOfferedLoop);
}

// Loop, stage and checkpoint: what lies further on has the larger number.
u32 pack_progress(const be_u32* progress) { return progress[0] << 16 | progress[1] << 8 | progress[2]; }
// With the checkpoint left at 0 this is the least progress that counts as having reached the
// stage.
u32 pack_stage(u32 loop, u32 stage) { return loop << 16 | stage << 8; }

}  // namespace

GUEST_FUNCTION(80099E20, pack_progress)

GUEST_FUNCTION(80098F90, StageSelectPage::construct)
void StageSelectPage::construct(RemoteChannel* controls_, Answer* answer_) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    answer = answer_;
    last_loop = find_last_loop();
    texts = make_parallel_list(0);
    children.append(texts);
    children.append(make_label(kTitle, {120, 40}, kLargeFont));
    cursor = make_menu_cursor();
    children.append(cursor);
    // Not appended to children, so update has to tick it and destroy has to delete it.
    repeater = create<InputRepeater>(controls, kLeftButton | kRightButton);
    build(0);
}

GUEST_FUNCTION(80099260, StageSelectPage::destroy)
void* StageSelectPage::destroy(s32 flag) {
    delete_node(repeater);
    rows.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80099930, StageSelectPage::build)
void StageSelectPage::build(u32 shown) {
    rows.clear();
    texts->clear();
    char text[64];
    // For the middle one of three loops shown is 1, which passes '<', 2 and '>'; at either end the
    // arrow gives way to a space.
    game_sprintf(text, kLoopFormat, shown != 0 ? '<' : ' ', shown + 1, shown < last_loop ? '>' : ' ');
    rows.push_back({});
    add_point(text, {kLeft, kLoopY}, {kLoopCursorX, kLoopCursorY});
    // Stages are judged by the loop field, not by shown, so change_loop sets loop before it
    // builds.
    for (u32 i : times(kStages)) add_stage(i + 1);
    rows.push_back({});
    add_point(kBack, {kLeft, kBackY});
    place_cursor();
}

// Adds to the last row, so the caller must have pushed one. The cursor's place comes from the
// finished label.
void StageSelectPage::add_point(const char* text, const Vec2i& place, const Vec2& cursor_offset) {
    TextObject* added = make_label(text, place, kSmallFont);
    texts->append(added);
    rows.back().push_back(added->get_position() + cursor_offset);
}

// The last stage reached has its start points as far as the player came. The first stage is open from the beginning.
void StageSelectPage::add_stage(u32 stage) {
    // Reads three numbers in a row from reached_loop on, so loop, stage and checkpoint must stay
    // neighbours in the saved data.
    u32 here = pack_stage(loop, stage), reached = std::max(pack_progress(&save_data->reached_loop), pack_stage(0, 1));
    if (reached < here) return;
    s32 y = kStagesY + kLineHeight * s32(stage - 1);
    char text[64];
    game_sprintf(text, kStageFormat, stage);
    texts->append(make_label(text, {kLeft, y}, kSmallFont));

    // This is an index, not a count: a stage with 3 entries in the table gets 4 start points, and
    // one beyond the table gets 1.
    u32 last = stage <= stage_point_table->size() ? stage_point_table.get()[stage - 1].size() : 0;
    // A difference under 0x100 means the same loop and stage. Having reached loop 1, stage 3,
    // checkpoint 2 gives 0x10302 - 0x10300 = 2, so stage 3 ends at its third point, while stage 2
    // shows all of its own.
    if (reached - here < 0x100) last = std::min<u32>(last, save_data->reached_checkpoint);
    rows.push_back({});
    for (u32 i : times(last + 1)) {
        game_sprintf(text, "%u", i + 1);
        add_point(text, {kPointsLeft + kPointWidth * s32(i), y});
    }
}

GUEST_FUNCTION(8009A7E0, StageSelectPage::place_cursor)
void StageSelectPage::place_cursor() { place_beside(cursor, rows[row][column]); }

GUEST_FUNCTION(800993C0, StageSelectPage::update)
void StageSelectPage::update() {
    repeater->tick();
    switch (pressed_buttons()) {
    case kConfirmButton:
    case kStartButton: return confirm();
    // Going on by all rows but one is a step back: with 8 rows, up from 0 gives (0 + 7) % 8 = 7.
    case kUpButton: return change_row(rows.size() - 1);
    case kDownButton: return change_row(1);
    case kLeftButton: return change_column(-1);
    case kRightButton: return change_column(1);
    }
}

u32 StageSelectPage::pressed_buttons() {
    u32 pressed = controls->pressed() & (kDirectionButtons | kConfirmButton | kStartButton);
    // In the loop row the directions come from the repeater, so holding a side runs through the
    // loops.
    if (row == 0) pressed = (pressed & ~kDirectionButtons) | (repeater->buttons & kDirectionButtons);

    // Who has come far, and keeps turning to the right at the last loop offered, gets to see all of them.
    bool asks = !save_data->more_pages && loop == kLastOfferedLoop && save_data->reached_loop > kLastOfferedLoop &&
                controls->held & kRightButton;
    // Any break starts the count again, so the button must be held for 300 steps on end.
    if (!asks) held_frames = 0;
    else if (++held_frames == kHoldFrames) {
        sound_interface->play_sound(kSoundExtraLife);
        held_frames = 0;
        save_data->more_pages = 1;
        // Must be raised before the press to the right made up below is handled, or change_loop
        // would refuse it.
        last_loop = std::clamp<u32>(save_data->reached_loop, kLastOfferedLoop, kLastLoop);
        pressed = kRightButton;
    }
    return pressed;
}

void StageSelectPage::confirm() {
    if (row == 0) return;
    play_confirm_sound();
    // On the way back only this flag is written; loop, stage and checkpoint of the answer keep
    // what they had.
    answer->went_back = row == rows.size() - 1;
    if (!answer->went_back) answer->loop = loop, answer->stage = row, answer->checkpoint = column;
    finish();
}

void StageSelectPage::change_row(u32 step) {
    row = (row + step) % rows.size();
    // Rows differ in length: from column 3 into a row of 2 the cursor lands on column 1. No row
    // may be empty here.
    column = std::min<u32>(column, rows[row].size() - 1);
    play_move_sound();
    place_cursor();
}

void StageSelectPage::change_column(s32 step) {
    // A step left from 0 wraps round to the largest number, so the one comparison with the size
    // stops both ends.
    u32 next = column + u32(step);
    if (row == 0) return change_loop(step);
    if (next >= rows[row].size()) return;
    column = next;
    play_move_sound();
    place_cursor();
}

void StageSelectPage::change_loop(s32 step) {
    // Wraps below 0 as in change_column, so this check refuses both ends.
    u32 next = loop + u32(step);
    if (next > last_loop) return;
    loop = next;
    build(loop);
    play_move_sound();
}
