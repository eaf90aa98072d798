/*
 * Shows a number that lives elsewhere and steps it between the bounds given to construct; input
 * ends in a refresh that writes the number into its text again.
 */
#include "guest/menus/number_setting_widget.h"

constexpr Text kAtFirst{0x80399024};
constexpr s32 kValueX = 432;

GUEST_FUNCTION(80097A30, NumberSettingWidget::construct)
void NumberSettingWidget::construct(const char* name_, const Vec2i& place_, be_s32* value_, s32 lowest_, s32 highest_) {
    Widget::construct(name_, place_);
    vtable = kTable;
    value = value_;
    lowest = lowest_;
    highest = highest_;
    value_text = add_text(kAtFirst, place);
    call<vt::refresh>();
    add_bar();
}

GUEST_FUNCTION(80097C50, NumberSettingWidget::refresh)
void NumberSettingWidget::refresh() {
    // Takes just the height from the row: the number stands at x 432 whatever the row's own x is.
    value_text->set_position(Vec2i{kValueX, place.y});
    value_text->set_number(*value, 4, 0);
}

GUEST_FUNCTION(8009AB00, NumberSettingWidget::input)
s32 NumberSettingWidget::input(u32 buttons) {
    step(*value, lowest, highest, buttons);
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009AAF0, TaskNode::nothing)
