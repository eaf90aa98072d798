#include "guest/saves/record_screen.h"

#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/data/text_table.h"
#include "guest/display/model_instance_b.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/buffered_text_list.h"
#include "guest/menus/input_repeater.h"
#include "guest/menus/label_item.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/menus/text_block.h"
#include "guest/menus/text_element.h"
#include "guest/saves/record_list_panel.h"
#include "guest/saves/save_manager.h"

#include <algorithm>

namespace {

constexpr Constant<Member> kMenu{0x802446A4}, kOverwriteAnswer{0x802446B0}, kDeleteAnswer{0x802446BC};
constexpr Constant<Member> kMenuAfterDelete{0x802446C8}, kMenuAfterOverwrite{0x802446D4};

constexpr Text kNothingYet{0x80398DD0}, kScoreFormat{0x802457BC}, kLongScoreFormat{0x802457CC};

constexpr u32 kPlayText = 1, kOverwriteText = 2;  // among the choices
constexpr s32 kFrameKey = 4;
constexpr u32 kNoRoomMessage = 21, kDeleteQuestion = 22, kOverwriteQuestion = 24;

const SavedPlay* play_in(u32 slot) { return reinterpret_cast<const SavedPlay*>(record_table->slot_data(slot)); }

}  // namespace

GUEST_FUNCTION(80091170, RecordScreen::construct)
void RecordScreen::construct(RemoteChannel* controls_, u8 mode_, u32 slot_, be_s32* result_, u32 blocks_) {
    FrameworkObject::construct();
    vtable = kTable;
    mode = mode_;
    controls = controls_;
    slot = slot_;
    result = result_;
    blocks = blocks_;
    choice = kGoBack;
    for (const PlacedText* label = &record_screen_texts[0]; label->text; ++label, irq_check())
        add_text(label->text, label->place);
    TextObject* total = make_label(kNothingYet, {312, 376}, kSmallFont);
    total->set_number(s32(play_in(slot)->score), 8, 0);
    children.append(total);
    add_options();
    add_scores();

    auto* frame = create<ModelInstanceB>(ImageRect{20, 152, 120, 304, 248, 0, 0, 0}, &current_draw_buffer_small);
    frame->set_position(Vec2i{152, 120});
    frame->set_key(kFrameKey);
    children.append(frame);
    cursor = make_menu_cursor();
    children.append(cursor);
    place_cursor();

    state_function = kMenu;
    repeater = create<InputRepeater>(controls, kUpButton | kDownButton);
    children.append(repeater);
    actions.append(wait(1));
}

GUEST_FUNCTION(8009C8F0, RecordScreen::destroy)
GUEST_FUNCTION(8009CD00, RecordScreen::destroy)
void* RecordScreen::destroy(s32 flag) {
    options.destroy(-1);
    return FrameworkObject::destroy(flag);
}

void RecordScreen::add_text(const char* text, const Vec2i& place) {
    children.append(make_label(text, place, kSmallFont));
}

// A saved play is used or overwritten, whatever the list is for.
void RecordScreen::add_options() {
    const u32 left_out = mode == RecordListPanel::kSaves ? kPlayText : kOverwriteText;
    for (u32 i = 0; record_screen_choices[i].text; ++i, irq_check()) {
        if (i == left_out) continue;
        const PlacedText& text = record_screen_choices[i];
        TextObject* option = make_label(text.text, text.place, kSmallFont);
        children.append(option);
        options.push_back(option);
    }
}

// What the play holds are sums: the list tells what each loop brought.
void RecordScreen::add_scores() {
    scores = create<BufferedTextList>();
    children.append(scores);
    const SavedPlay* play = play_in(slot);
    u32 size = record_table->slot_blocks(slot) * kRecordBlockSize;
    u32 count = std::min<u32>(play->loop + (play->stage != 0), (size - u32(sizeof *play)) / sizeof(be_u32) + 1);
    auto* sums = reinterpret_cast<const be_u32*>(play + 1);
    u32 before = 0;
    for (u32 i : times(count)) {
        u32 sum = i == count - 1 ? play->score : sums[i];
        char text[64];
        game_sprintf(text, i + 1 < 100 ? kScoreFormat : kLongScoreFormat, i + 1, sum - before);
        scores->add_row(text);
        before = sum;
    }
}

void RecordScreen::place_cursor() { place_beside(cursor, options[choice]->get_position()); }

GUEST_FUNCTION(80091F60, RecordScreen::update)

GUEST_FUNCTION(80091F90, RecordScreen::state_menu)
void RecordScreen::state_menu() {
    u32 pressed = controls->pressed();
    if (pressed & kConfirmButton) return confirm();
    if ((pressed & kDirectionButtons) == kLeftButton) return move(-1);
    if ((pressed & kDirectionButtons) == kRightButton) return move(1);
    if ((repeater->buttons & kDirectionButtons) == kUpButton) scroll(-1);
    else if ((repeater->buttons & kDirectionButtons) == kDownButton) scroll(1);
}

void RecordScreen::move(s32 by) {
    s32 next = choice + by;
    if (next >= 0 && next < s32(options.size())) {
        play_move_sound();
        choice = next;
    }
    place_cursor();
}

void RecordScreen::scroll(s32 by) {
    s32 row = scores->first_row + by;
    if (row < 0 || row > scores->row_count - BufferedTextList::kShownRows) return;
    play_move_sound();
    scores->scroll_to(row);
}

void RecordScreen::confirm() {
    play_confirm_sound();
    if (choice == kGoBack) return end(kBack);
    if (choice == kDelete) return ask(kDeleteQuestion, kDeleteAnswer);
    if (mode != RecordListPanel::kSaves) return end(kUsed);
    s32 room = s32(record_table->slot_blocks(slot)) + record_table->free_blocks();
    if (room >= s32(blocks)) return ask(kOverwriteQuestion, kOverwriteAnswer);
    actions.append(create<LabelItem>(text_get(kNoRoomMessage), controls, kMessageKey, 1u));
}

void RecordScreen::ask(u32 message, const Member& next) {
    char question[1024];
    game_sprintf(question, text_get(message).c_str(), slot + 1);
    answer = 0;
    actions.append_all({wait(1), make_question(controls, question, &answer)});
    state_function = next;
}

void RecordScreen::end(Result result_) {
    *result = result_;
    finish();
}

GUEST_FUNCTION(80092800, RecordScreen::state_delete_answer)
void RecordScreen::state_delete_answer() {
    if (answer == 1) {
        record_table->clear_slot(slot);
        save_manager->catalog->files[SaveManager::kRecords].unsaved = 1;  // until the list saves it
        return end(kDeleted);
    }
    state_function = kMenuAfterDelete;
}

GUEST_FUNCTION(80092870, RecordScreen::state_overwrite_answer)
void RecordScreen::state_overwrite_answer() {
    if (answer == 1) return end(kUsed);
    state_function = kMenuAfterOverwrite;
}
