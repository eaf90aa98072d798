/*
 * Steps a difficulty through the caller's own variable and shows its name between two arrows.
 * Input changes the value, then updates help, sound and texts; it returns 0 in every case, so the
 * page gets no command from this row.
 */
#include "guest/menus/choice_widget.h"

#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/saves/save_data.h"

constexpr Text kValueAtFirst{0x8039903C}, kLeftArrow{0x80399040}, kRightArrow{0x80399044};
constexpr s32 kLast = kDifficulties - 1;
constexpr s32 kValueX = 256, kLeftX = 224, kRightX = 416;  // from the row's place
constexpr u32 kFirstHelp = 4;

GUEST_FUNCTION(800957B0, ChoiceWidget::construct)
void ChoiceWidget::construct(const char* name_, const Vec2i& place_, be_s32* value_) {
    Widget::construct(name_, place_);
    value = value_;
    vtable = kTable;
    left_arrow = add_text(kLeftArrow, place + Vec2i{kLeftX, 0});
    right_arrow = add_text(kRightArrow, place + Vec2i{kRightX, 0});
    value_text = add_text(kValueAtFirst, place + Vec2i{kValueX, 0});
    // Goes through the table, so it needs vtable set, and it writes to the texts and arrows, so it
    // comes after all three are made.
    call<vt::refresh>();
}

GUEST_FUNCTION(800959C0, ChoiceWidget::refresh)
void ChoiceWidget::refresh() {
    value_text->set_text(kDifficultyNames[u32(*value)]);
    show_arrows(left_arrow, right_arrow, *value, kLast);
}

GUEST_FUNCTION(8009B420, ChoiceWidget::input)
s32 ChoiceWidget::input(u32 buttons) {
    if (step(*value, 0, kLast, buttons)) {
        show_help();
        play_move_sound();
    }
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009B2C0, ChoiceWidget::show_help)
void ChoiceWidget::show_help() {
    // Values 0 to 4 take messages 4 to 8. A row without a holder shows no help.
    if (help_holder) help_holder->show_message(kFirstHelp + u32(*value));
}

GUEST_FUNCTION(8009B2B0, TaskNode::nothing)
