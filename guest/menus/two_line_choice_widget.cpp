/*
 * Shows a setting as two lines of text between arrows and lets the player step through its values.
 * The value belongs to the caller and is changed through the pointer; refresh turns it into texts
 * and arrows.
 */
#include "guest/menus/two_line_choice_widget.h"

#include "guest/menus/menu_items.h"
#include "guest/saves/save_data.h"

constexpr Text kLineAtFirst{0x80399028}, kLeftArrow{0x8039902C}, kRightArrow{0x80399030};
constexpr Table<Ptr<const char>[2]> kValues { 0x802311B8 };
constexpr s32 kLast = SaveData::kExtraLifeChoices.highest;
constexpr s32 kValueX = 256, kLeftX = 224, kRightX = 464, kArrowY = 11;  // from the row's place
constexpr s32 kLineHeight = 22;
constexpr u32 kHelp = 10;

GUEST_FUNCTION(80095E70, TwoLineChoiceWidget::construct)
void TwoLineChoiceWidget::construct(const char* name_, const Vec2i& place_, be_s32* value_) {
    Widget::construct(name_, place_);
    value = value_;
    // Must be in place before the refresh below, which is looked up through it.
    vtable = kTable;
    left_arrow = add_text(kLeftArrow, place + Vec2i{kLeftX, kArrowY});
    right_arrow = add_text(kRightArrow, place + Vec2i{kRightX, kArrowY});
    // The lines lie 22 apart, so the arrows at 11 sit halfway: for a row at y 100 the lines are at
    // 100 and 122, the arrows at 111.
    for (u32 i : times(2u)) lines[i] = add_text(kLineAtFirst, place + Vec2i{kValueX, kLineHeight * s32(i)});
    call<vt::refresh>();
}

GUEST_FUNCTION(800960A0, TwoLineChoiceWidget::refresh)
void TwoLineChoiceWidget::refresh() {
    // The value is the index into the table, so it has to lie from 0 to kLast already when
    // construct is called.
    for (u32 i : times(2u)) lines[i]->set_text(kValues[u32(*value)][i]);
    show_arrows(left_arrow, right_arrow, *value, kLast);
}

GUEST_FUNCTION(8009B020, TwoLineChoiceWidget::input)
s32 TwoLineChoiceWidget::input(u32 buttons) {
    if (step(*value, 0, kLast, buttons)) play_move_sound();
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009AF30, TwoLineChoiceWidget::show_help)
void TwoLineChoiceWidget::show_help() { help_holder->show_message(kHelp); }

GUEST_FUNCTION(8009AF20, TaskNode::nothing)
