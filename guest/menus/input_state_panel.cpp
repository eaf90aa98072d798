/*
 * Lists the four controller kinds and a way back, and opens the assignment page for the chosen
 * kind. The entries' order carries meaning: an index below the last is the controller kind itself.
 * All reading goes through channel 0 of one ControllerInput, which the opened page shares, while
 * each entry looks up its own connection state when it draws.
 */
#include "guest/menus/input_state_panel.h"

#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/button_assign_page.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/menu_layout.h"

namespace {

constexpr Text kTitle{0x802457DC}, kBack{0x80399058};

constexpr s32 kKinds = 4, kPad = 3;  // the others follow the remote's DeviceKind
constexpr Rgba kGrey = 0x808080FF, kWhite = 0xFFFFFFFF;

}  // namespace

void InputStatePanel::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    auto* input = create<ControllerInput>();
    children.append(input);
    input->pad_update();  // its first picture shows already what is connected
    controls = input->call<ControllerInput::vt::channel>(0);
    elements = make_parallel_list(0);
    // Only what is in elements pauses while a page is open. The input is a direct child so that it
    // keeps running for that page, and the title stays too.
    children.append_all({make_label(kTitle, {112, 40}, kLargeFont), elements});
    for (s32 kind = 0; kind < kKinds; ++kind)
        add_entry(create<InputStateText>(kControllerNames[u32(kind)], kind, input), {128, 160 + 24 * kind});
    // Has to be added last, since open_entry takes the last entry for the way back.
    add_entry(create<TextObject>(kBack, kSmallFont, &current_draw_buffer_small), {168, 344});
    cursor = make_menu_cursor();
    elements->append(cursor);
    place_beside(cursor, entries[u32(choice)]->get_position());
    // Keeps the press that opened the panel from choosing an entry at once.
    actions.append(wait(1));
}

void InputStatePanel::add_entry(TextObject* entry, const Vec2i& place) {
    place_element(entry, place);
    entries.push_back(entry);
    elements->append(entry);
}

GUEST_FUNCTION(8009CA70, InputStatePanel::destroy)
void* InputStatePanel::destroy(s32 flag) {
    entries.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8009C200, InputStatePanel::handle_input)
void InputStatePanel::handle_input() {
    u32 pressed = controls->pressed();
    if (pressed & kConfirmButton) return open_entry();
    // Up and down together match neither case, so the cursor stays.
    switch (pressed & (kUpButton | kDownButton)) {
    case kUpButton: return move(-1);
    case kDownButton: return move(1);
    }
}

void InputStatePanel::move(s32 step) {
    s32 count = s32(entries.size());
    // Adding count keeps the dividend from going negative. With 5 entries, up from 0 gives (0 - 1
    // + 5) % 5 = 4, and down from 4 gives 10 % 5 = 0.
    choice = (choice + step + count) % count;
    play_move_sound();
    place_beside(cursor, entries[u32(choice)]->get_position());
}

void InputStatePanel::open_entry() {
    play_confirm_sound();
    if (choice == s32(entries.size()) - 1) return finish();
    open_page(actions, elements, create<ButtonAssignPage>(controls, choice));
}

void InputStateText::construct(const char* name, s32 kind_, ControllerInput* input_) {
    TextObject::construct(name, kSmallFont, &current_draw_buffer_small);
    vtable = kTable;
    kind = kind_;
    input = input_;
}

GUEST_FUNCTION(8009C3F0, InputStateText::draw)
void InputStateText::draw() {
    // Remote kinds are one higher in device_kinds than here, so kind 0 looks for 1. The pad has a
    // presence flag of its own. Both are read at each draw, so the colour follows plugging and
    // unplugging.
    bool connected = kind == kPad ? input->pads_present[0] != 0 : s32(input->device_kinds[0]) == kind + 1;
    set_colour(connected ? kWhite : kGrey);
    TextObject::draw();
}
