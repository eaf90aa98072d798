/*
 * Shows a name as the value of a row and, when confirm is pressed, has the label make a text box
 * that is queued in the page's actions. The label is created on the same string the row points to,
 * so refreshing the label is all a refresh of the row needs to do.
 */
#include "guest/menus/name_widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/settings_page.h"
#include "guest/menus/string_label.h"
#include "guest/menus/text_box.h"

constexpr s32 kValueX = 256;  // from the row's place
constexpr u32 kHelp = 11;

GUEST_FUNCTION(80096220, NameWidget::construct)
void NameWidget::construct(SettingsPage* page_, const char* name_, const Vec2i& place_, GameString* value_) {
    Widget::construct(name_, place_);
    value = value_;
    // Has to stand before the refresh at the end, which is called through this table.
    vtable = kTable;
    page = page_;
    value_text = create<StringLabel>(value);
    children.append(place_element(value_text, place + Vec2i{kValueX, 0}));
    call<vt::refresh>();
}

GUEST_FUNCTION(800963B0, NameWidget::refresh)
void NameWidget::refresh() { value_text->refresh_text(); }

GUEST_FUNCTION(8009AEB0, NameWidget::input)
s32 NameWidget::input(u32 buttons) {
    if (buttons & kConfirmButton) page->actions.append(value_text->create_text_box(page->controls));
    call<vt::refresh>();
    return 0;
}

GUEST_FUNCTION(8009ADC0, NameWidget::show_help)
void NameWidget::show_help() { help_holder->show_message(kHelp); }

GUEST_FUNCTION(8009ADB0, TaskNode::nothing)
