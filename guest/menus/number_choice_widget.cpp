/*
 * Lets a row step through a table of numbers: the value it points to is an index, and refresh
 * turns that into the number shown. Input steps the index between 0 and kLast, then refreshes the
 * number and both arrows.
 */
#include "guest/menus/number_choice_widget.h"

#include "guest/menus/menu_items.h"
#include "guest/saves/save_data.h"

constexpr Text kArrow{0x80399038}, kValueAtFirst{0x80399034};
constexpr Table<be_s32> kNumbers{0x80231970};
constexpr s32 kLast = SaveData::kLivesChoices.highest;
constexpr s32 kValueX = 256, kLeftX = 240, kRightX = 304;  // from the row's place
constexpr u32 kHelp = 9;

GUEST_FUNCTION(80095B10, NumberChoiceWidget::construct)
void NumberChoiceWidget::construct(const char* name_, const Vec2i& place_, be_s32* value_) {
    Widget::construct(name_, place_);
    value = value_;
    vtable = kTable;
    left_arrow = add_text(kArrow, place + Vec2i{kLeftX, 0});
    right_arrow = add_text(kArrow, place + Vec2i{kRightX, 0});
    value_text = add_text(kValueAtFirst, place + Vec2i{kValueX, 0});
    call<vt::refresh>();
}

GUEST_FUNCTION(80095D10, NumberChoiceWidget::refresh)
void NumberChoiceWidget::refresh() {
    // The index is not checked here, so the value has to be a valid one already when the row is
    // constructed, since construct refreshes at once.
    value_text->set_number(kNumbers[u32(*value)], 2, 0);
    show_arrows(left_arrow, right_arrow, *value, kLast);
}

GUEST_FUNCTION(8009B1F0, NumberChoiceWidget::input)
s32 NumberChoiceWidget::input(u32 buttons) {
    // What step returns decides about the sound; the refresh runs either way.
    if (step(*value, 0, kLast, buttons)) play_move_sound();
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009B0F0, NumberChoiceWidget::show_help)
void NumberChoiceWidget::show_help() {
    if (help_holder) help_holder->show_message(kHelp);
}

GUEST_FUNCTION(8009B0E0, TaskNode::nothing)
