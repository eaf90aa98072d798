#include "guest/saves/record_list_panel.h"

#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/data/text_table.h"
#include "guest/display/model_instance.h"
#include "guest/display/screen_fader.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/label_item.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/menus/text_block.h"
#include "guest/menus/text_element.h"
#include "guest/platform/home_menu.h"
#include "guest/saves/record_screen.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr Text kTitle{0x80398E34}, kNothingYet{0x80398DD0}, kFree{0x80398E48};
constexpr Text kNumberFormat{0x80398E3C}, kDateFormat{0x802445F8}, kSummaryFormat{0x80244614};
constexpr ProgressFormats kProgressFormats{{0x80398E50}, {0x80398E58}, {0x80244608}};
constexpr Table<Ptr<const char>> kShips{0x80244624};
constexpr u32 kKinds = 5;  // of difficulties and of ships

constexpr s32 kRowHeight = 24;

constexpr s32 kExit = kRecordSlots;
constexpr u32 kNoRoomMessage = 21, kStoreQuestion = 23, kLeaveQuestion = 25;

u32 date_today() {
    OSCalendarTime today;
    OSTicksToCalendarTime(OSGetTime(), &today);
    return u32(today.year) << 16 | u32(today.month + 1) << 8 | u32(today.day);
}

}  // namespace

GUEST_FUNCTION(8008F9F0, RecordListPanel::construct)
void RecordListPanel::construct(u8 mode_, RemoteChannel* controls_, be_s32* result_, s32 selection_,
                                const PlayRecord* record_, u32 fades_in) {
    FrameworkObject::construct();
    vtable = kTable;
    controls = controls_;
    result = result_;
    mode = mode_;
    step = kBrowse;
    changed = stored = 0;
    if (fades_in) {
        screen_fader->fade_out(0);
        screen_fader->fade_in(game_params->fade_frames);
    }
    if (record_) record = *record_;
    selection = std::clamp<s32>(selection_, 0, kRecordSlots - 1);
    entries = make_parallel_list(0);
    children.append(entries);
    children.append(make_label(kTitle, {216, 40}, kLargeFont));
    build_entries();
    actions.append(wait(1));
}

GUEST_FUNCTION(8009CC50, RecordListPanel::destroy)
void* RecordListPanel::destroy(s32 flag) {
    record.score_history.destroy(-1);
    return FrameworkObject::destroy(flag);
}

TextObject* RecordListPanel::add_text(const char* text, const Vec2i& place) {
    TextObject* added = make_label(text, place, kSmallFont);
    entries->append(added);
    return added;
}

GUEST_FUNCTION(8008FE20, RecordListPanel::build_entries)
void RecordListPanel::build_entries() {
    entries->clear();
    for (const PlacedText* label = &record_list_texts[0]; label->text; ++label, irq_check())
        add_text(label->text, label->place);
    difficulty_text = add_text(kNothingYet, {392, 104});
    ship_text = add_text(kNothingYet, {392, 128});

    u32 blocks = 0;
    for (u32 slot : times(kRecordSlots)) {
        add_row(slot);
        blocks += record_table->slot_blocks(slot);
    }
    char summary[64];
    game_sprintf(summary, kSummaryFormat, blocks, kRecordBlocks);
    add_text(summary, {368, record_list_places->way_back.y});

    cursor = make_menu_cursor();
    entries->append(cursor);
    show_selection();
}

void RecordListPanel::add_row(u32 slot) {
    char text[64];
    const Vec2i down{0, kRowHeight * s32(slot)};
    game_sprintf(text, kNumberFormat, slot + 1);
    add_text(text, record_list_places->number + down);
    u32 blocks = record_table->slot_blocks(slot);
    if (blocks == 0) {
        add_text(kFree, Vec2i{120, record_list_places->number.y} + down);
        return;
    }
    auto* play = reinterpret_cast<const SavedPlay*>(record_table->slot_data(slot));
    add_text(kNothingYet, record_list_places->blocks + down)->set_number(s32(blocks), 4, 0);
    add_text(kNothingYet, record_list_places->score + down)->set_number(s32(play->score), 8, 0);
    game_sprintf(text, kDateFormat, (play->date >> 16) % 100, play->date >> 8 & 0xFF, play->date & 0xFF);
    add_text(text, record_list_places->date + down);

    Vec2i place = record_list_places->stage + down;
    GameString progress = progress_text(kProgressFormats, play->loop, play->stage);
    if (play->stage != 0 && progress.size() >= 7) place.x -= 16;
    add_text(progress.c_str(), place);
}

GUEST_FUNCTION(80090E50, RecordListPanel::show_selection)
void RecordListPanel::show_selection() {
    difficulty_text->hide();
    ship_text->hide();
    if (selection == kExit) return place_beside(cursor, record_list_places->way_back);
    if (record_table->slot_blocks(selection) != 0) {
        auto* play = reinterpret_cast<const SavedPlay*>(record_table->slot_data(selection));
        if (play->difficulty < kKinds) difficulty_text->set_text(kDifficultyNames[play->difficulty]);
        if (play->ship_kind < kKinds) ship_text->set_text(kShips[play->ship_kind]);
        difficulty_text->show();
        ship_text->show();
    }
    cursor->set_position(record_list_places->number + Vec2i{-8, 8 + kRowHeight * selection});
}

GUEST_FUNCTION(800906A0, RecordListPanel::update)
void RecordListPanel::update() {
    switch (step) {
    case kBrowse: return browse();
    case kLeaveAnswer:
        step = kBrowse;
        if (answer == 1) leave(true);
        return;
    case kStoreAnswer:
        step = kBrowse;
        if (answer == 1) keep_play();
        return;
    case kOverwriteResult:
        return_from_screen();
        if (screen_result == RecordScreen::kUsed) keep_play();
        return;
    case kPickResult:
        if (screen_result != RecordScreen::kUsed) return return_from_screen();
        *result = selection;
        return changed ? leave(false) : finish();
    case kStored:
        step = kBrowse;
        play_is_unsaved = !save_manager->is_saved(SaveManager::kRecords);
        return browse();
    }
}

// The console's game saved it when the player left the list. Here the window may be closed before.
void RecordListPanel::keep_play() {
    store_record(selection, record.recording);
    build_entries();
    save();
    step = kStored;
}

void RecordListPanel::save() {
    actions.append(save_manager->create_job_task(SaveManager::kRecords, 1));
    changed = 0;
}

void RecordListPanel::return_from_screen() {
    entries->resume();
    step = kBrowse;
    if (screen_result != RecordScreen::kDeleted) return;
    changed = 1;
    build_entries();
}

void RecordListPanel::browse() {
    u32 pressed = (controls->held ^ controls->previous) & controls->held & (kUpButton | kDownButton | kConfirmButton);
    if (pressed == kUpButton) move(-1);
    else if (pressed == kDownButton) move(1);
    else if (pressed == kConfirmButton && selection == kExit) choose_exit();
    else if (pressed == kConfirmButton) choose_slot();
}

void RecordListPanel::move(s32 by) {
    selection = (selection + by + kExit + 1) % (kExit + 1);
    show_selection();
    play_move_sound();
}

// Who leaves without saving the play is asked.
void RecordListPanel::choose_exit() {
    play_confirm_sound();
    *result = -1;
    if (mode == kSaves && !stored) ask(text_get(kLeaveQuestion).c_str(), kLeaveAnswer);
    else leave(mode == kSaves);
}

void RecordListPanel::choose_slot() {
    if (record_table->slot_blocks(selection) != 0) {
        play_confirm_sound();
        entries->pause();
        u32 blocks = mode == kSaves ? u32(record.blocks) : 0;
        actions.append(create<RecordScreen>(controls, mode, u32(selection), &screen_result, blocks));
        step = mode == kSaves ? kOverwriteResult : kPickResult;
    } else if (mode == kSaves) {
        play_confirm_sound();
        if (u32(record_table->free_blocks()) < record.blocks) {
            actions.append(create<LabelItem>(text_get(kNoRoomMessage), controls, kMessageKey, 1u));
            return;
        }
        char question[1024];
        game_sprintf(question, text_get(kStoreQuestion).c_str(), selection + 1);
        ask(question, kStoreAnswer);
    }
}

void RecordListPanel::ask(const char* question, Step next) {
    answer = 0;
    actions.append_all({wait(1), make_question(controls, question, &answer)});
    step = next;
}

void RecordListPanel::leave(bool fades) {
    if (changed) save();
    if (fades) actions.append(screen_fader->make_fade_from_clear(game_params->fade_frames));
    actions.append(finish_later(this));
}

GUEST_FUNCTION(80091000, RecordListPanel::store_record)
void RecordListPanel::store_record(u32 slot, InputRecording* recording) {
    u32 length = recording->position(), scores = record.score_history.size() * sizeof(be_u32);
    u32 size = sizeof(SavedPlay) + scores + length;
    auto* play = static_cast<SavedPlay*>(game_new_array(size));
    *play = {};
    play->head_size = sizeof(SavedPlay);
    play->version = SavedPlay::kVersion;
    play->ship_kind = u32(game_params->ship_kind);
    play->difficulty = u32(save_data->difficulty);
    play->packed = recording->is_packed();
    play->score = record.score;
    play->date = date_today();
    play->stage = record.stage;
    play->loop = record.loop;
    play->length = length;
    auto* end = reinterpret_cast<be_u32*>(play + 1);
    for (u32 score : record.score_history) *end++ = score;
    std::memcpy(end, recording->data, length);
    record_table->store(slot, play, size);
    game_delete_array(play);
    changed = stored = 1;
}
