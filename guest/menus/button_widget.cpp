/*
 * Answers a confirm press with the value given at construction and everything else with 0, so a
 * command of 0 could not be told from no press.
 */
#include "guest/menus/button_widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/menus/menu_items.h"

constexpr s32 kFrameMargin = 32;

GUEST_FUNCTION(8008DE10, ButtonWidget::construct)
void ButtonWidget::construct(const char* name_, const Vec2i& place_, s32 value_, u32 framed) {
    Widget::construct(name_, place_);
    vtable = kTable;
    value = value_;
    // The frame is measured from the name, which therefore has to exist first.
    if (framed) children.append(make_frame(name, kFrameMargin));
}

GUEST_FUNCTION(8009C580, ButtonWidget::input)
s32 ButtonWidget::input(u32 buttons) { return buttons & kConfirmButton ? s32(value) : 0; }
