/*
 * Edits the button words of one controller kind directly in the save data, so there is nothing to
 * apply on leaving. The page builds four action rows, then one that restores defaults and one that
 * leaves. Each update either moves the cursor or hands the press to the chosen row: flag rows
 * switch a button, the others answer with a command. Rows read the save data only when refreshed,
 * so whatever changes a word from outside must refresh its row.
 */
#include "guest/menus/button_assign_page.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/runtime_library.h"
#include "guest/menus/button_widget.h"
#include "guest/menus/flag_row_widget.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"
#include "guest/saves/save_data.h"

namespace {

constexpr Text kTitleFormat{0x80244508}, kDefaults{0x80244514}, kBack{0x80398DE8};
constexpr Table<Ptr<const char>> kActions{0x802444E8};
constexpr Table<Ptr<const FlagRowWidget::Button>> kButtons{0x802444F8};  // by controller
constexpr Constant<f32> kMiddle{0x8039CDAC}, kScale{0x8039CD98};

constexpr f32 kTitleY = 64;
constexpr s32 kLeft = 128, kActionsY = 160, kLineHeight = 24, kDefaultsY = 296, kBackY = 344;

constexpr u32 kActionCount = 4;
// Indices both of the rows and of the words in the save data, so the two orders must stay the
// same.
constexpr s32 kFire = 1, kRapidFire = 3;  // have no button in common

}  // namespace

GUEST_FUNCTION(8008D490, ButtonAssignPage::construct)
void ButtonAssignPage::construct(RemoteChannel* controls_, s32 controller_) {
    FrameworkObject::construct();
    controls = controls_;
    vtable = kTable;
    controller = controller_;
    elements = make_parallel_list(0);
    children.append(elements);
    add_title();
    add_rows();
    rows.show_in(elements);
    place_cursor();
    // Holds the step back for a frame, so that the press which opened the page doesn't also act on
    // it.
    actions.append(wait(1));
}

GUEST_FUNCTION(8009D060, ButtonAssignPage::destroy)
void* ButtonAssignPage::destroy(s32 flag) {
    rows.destroy(-1);
    return FrameworkObject::destroy(flag);
}

void ButtonAssignPage::add_title() {
    char text[140];
    game_sprintf(text, kTitleFormat, kControllerNames[u32(controller)]);
    TextObject* title = make_label(text, {88, 128}, kSmallFont);
    // layout() gives half the text's size, as make_frame shows by doubling it, so this centres the
    // title and replaces the place given above.
    title->set_position(kMiddle - title->layout().x, kScale * kTitleY);
    children.append(title);
}

void ButtonAssignPage::add_rows() {
    for (u32 i : times(kActionCount)) {
        Vec2i place{kLeft, kActionsY + kLineHeight * s32(i)};
        rows.push_back(
            create<FlagRowWidget>(kActions[i], place, kButtons[u32(controller)], &save_data->buttons[controller][i]));
    }
    rows.push_back(create<ButtonWidget>(kDefaults, Vec2i{kLeft, kDefaultsY}, kRestoreDefaults, 0u));
    rows.push_back(create<ButtonWidget>(kBack, Vec2i{kLeft, kBackY}, kLeave, 0u));
}

GUEST_FUNCTION(8008E3B0, ButtonAssignPage::place_cursor)
void ButtonAssignPage::place_cursor() { rows.place_cursor(choice); }

GUEST_FUNCTION(8008E420, ButtonAssignPage::update)
void ButtonAssignPage::update() {
    u32 pressed = controls->pressed();
    // A cursor move uses up the frame, so a button pressed together with it isn't switched on the
    // new row.
    if (rows.move_cursor(choice, pressed & (kUpButton | kDownButton))) return;
    Widget* row = rows[u32(choice)];
    // Directions are masked out because they steer the cursor and must not be assigned.
    if (cast<FlagRowWidget>(row)) return switch_button(pressed & ~kDirectionButtons);
    // Without a confirm press the row returns 0, which matches no case; the commands therefore
    // start at 1.
    switch (row->call<Widget::vt::input>(pressed)) {
    case kRestoreDefaults: return restore_defaults();
    case kLeave: play_confirm_sound(); return finish();
    }
}

// Many buttons also confirm or cancel: their own bit is the lowest.
void ButtonAssignPage::switch_button(u32 buttons) {
    // Keeps the lowest set bit only: 0b1100 becomes 0b0100. With nothing pressed it stays 0.
    u32 button = buttons & -buttons;
    if (button == 0 || !rows[u32(choice)]->call<Widget::vt::input>(button)) return;
    if (choice != kFire && choice != kRapidFire) return;
    be_u32* assigned = save_data->buttons[controller];
    // Tested after the switch. If rapid fire lacks the button now, or fire holds none, the two
    // can't share it. Example: fire is 4 and rapid fire 2; switching 4 on for rapid fire makes it
    // 6, and 4 is then taken from fire, leaving 0.
    if (!(assigned[kRapidFire] & button) || assigned[kFire] == 0) return;
    u32 other = choice == kFire ? kRapidFire : kFire;
    assigned[other] &= ~button;
    // The switched row has redrawn itself in input, but the other one doesn't know that its word
    // changed.
    rows[other]->call<Widget::vt::refresh>();
}

void ButtonAssignPage::restore_defaults() {
    save_data->restore_buttons(u32(controller));
    rows.refresh();
    play_confirm_sound();
}

GUEST_FUNCTION(8008E880, TaskNode::nothing)
GUEST_FUNCTION(8008E890, TaskNode::nothing)
