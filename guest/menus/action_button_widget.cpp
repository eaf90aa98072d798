/*
 * Turns the confirm button into a command for the page, chosen by the row's action, and picks the
 * help message for the row.
 */
#include "guest/menus/action_button_widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/menus/menu_items.h"

constexpr ActionButtonWidget::Command kCommands[] = {  // by action
    ActionButtonWidget::kShowControllers, ActionButtonWidget::kAdjust, ActionButtonWidget::kRestoreDefaults,
    ActionButtonWidget::kLeave};

GUEST_FUNCTION(80096430, ActionButtonWidget::construct)
void ActionButtonWidget::construct(const char* name_, const Vec2i& place_, s32 action_, s32 help_) {
    Widget::construct(name_, place_);
    action = action_;
    vtable = kTable;
    help = help_;
}

GUEST_FUNCTION(8009AD00, ActionButtonWidget::input)
s32 ActionButtonWidget::input(u32 buttons) {
    // As unsigned, a negative action fails the range check too. The result 0 means no command, as
    // no Command has that value.
    if (!(buttons & kConfirmButton) || u32(action) >= std::size(kCommands)) return 0;
    play_confirm_sound();
    return kCommands[action];
}

GUEST_FUNCTION(8009ABB0, ActionButtonWidget::show_help)
void ActionButtonWidget::show_help() {
    switch (help) {
    case kUsualHelp: return Widget::show_help();
    case kAdjustmentHelp: return help_holder->show_message(12);
    case kControllersHelp: return help_holder->show_message(13);
    case kDefaultsHelp: return help_holder->show_message(14);
    // Other values are message numbers themselves, whereas 24, 25 and 26 stand for messages 14, 12
    // and 13.
    default: return help_holder->show_message(u32(help));
    }
}

GUEST_FUNCTION(8009ABA0, TaskNode::nothing)
