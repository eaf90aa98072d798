/*
 * Builds the rows of a menu page and moves a cursor among them. Moving it changes a choice that
 * the caller keeps, then tells the old and the new row through their virtual slots. show_in makes
 * the cursor, so it has to run before place_cursor or move_cursor.
 */
#include "guest/menus/widget.h"

#include "guest/input/controller_buttons.h"
#include "guest/menus/menu_items.h"

#include <algorithm>

constexpr Constant<f32> kHelpSpeed{0x8039CDA0}, kHelpScale{0x8039CD98};
constexpr u32 kUsualHelp = 15;

GUEST_FUNCTION(800951F0, HelpTextHolder::construct)
void HelpTextHolder::construct() {
    WideTextHolder::construct();
    vtable = kTable;
}

void HelpTextHolder::show_message(u32 message) {
    set_message(message, &current_draw_buffer_small, kHelpSpeed, kHelpScale);
}

GUEST_FUNCTION(80094570, Widget::construct)
void Widget::construct(const char* name_, const Vec2i& place_) {
    FrameworkObject::construct();
    vtable = kTable;
    place = place_;
    help_holder = nullptr;
    name = add_text(name_, place);
}

TextObject* Widget::add_text(const char* text, const Vec2i& at) {
    TextObject* added = make_label(text, at, kSmallFont);
    children.append(added);
    return added;
}

void Widget::add_bar() { children.append(make_bar(place - Vec2i{32, 2}, {396, 20})); }

bool Widget::step(be_s32& value, s32 lowest, s32 highest, u32 buttons) {
    u32 side = buttons & (kLeftButton | kRightButton);
    // Left and right together match neither case, so the change is 0.
    s32 before = value, change = side == kLeftButton ? -1 : side == kRightButton ? 1 : 0;
    // A value already outside the range is pulled in even without a press, and that counts as a
    // change.
    value = std::clamp(before + change, lowest, highest);
    return value != before;
}

void Widget::show_arrows(TextObject* left, TextObject* right, s32 value, s32 last) {
    // Both are shown first, because an earlier value may have hidden one of them.
    left->show();
    right->show();
    if (value == 0) left->hide();
    else if (value == last) right->hide();
}

GUEST_FUNCTION(80094660, Widget::position)
GUEST_FUNCTION(80094670, Widget::set_help_holder)
GUEST_FUNCTION(80094780, Widget::label)

GUEST_FUNCTION(80094680, Widget::show_help)
void Widget::show_help() {
    if (help_holder) help_holder->show_message(kUsualHelp);
}

void WidgetRows::show_in(LockedList* elements) {
    for (Widget* row : *this) elements->append(row);
    cursor = make_menu_cursor();
    elements->append(cursor);
}

void WidgetRows::place_cursor(s32 choice) { place_beside(cursor, (*this)[u32(choice)]->place); }

bool WidgetRows::move_cursor(be_s32& choice, u32 buttons) {
    if (buttons != kUpButton && buttons != kDownButton) return false;
    // Up adds size() - 1, since taking 1 off an unsigned 0 would wrap. With 4 rows, up from 0
    // gives 3 % 4 = 3 and down from 3 gives 4 % 4 = 0.
    u32 before = u32(choice), next = (before + (buttons == kUpButton ? size() - 1 : 1)) % size();
    choice = s32(next);
    // Deselecting before selecting matters with a single row: it is both the old and the new one,
    // and ends up selected.
    play_move_sound();
    (*this)[before]->call<Widget::vt::deselect>();
    (*this)[next]->call<Widget::vt::select>();
    place_cursor(choice);
    return true;
}

void WidgetRows::refresh() {
    for (Widget* row : *this) row->call<Widget::vt::refresh>();
}
