/*
 * Edits a name in place, one letter at a time, with the candidate letter and a caret drawn behind
 * the label. update reads the buttons and then redraws. add_letter and delete_letter change the
 * string and length together and refresh the label, and end copies the name into save_data and
 * finishes. The last place in the letter list stands for the end, not for a letter that can be
 * added.
 */
#include "guest/menus/text_box.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/string_label.h"
#include "guest/saves/save_data.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr Constant<f32> kScale{0x8039CD98}, kLetterWidth{0x8039CDD4}, kLetterY{0x8039CD9C}, kCaretY{0x8039CDE8};
constexpr Global<Ptr<const char>> name_letters{0x80398DF0};
constexpr Text kEnd{0x80398DF8}, kCaret{0x80398DF4}, kNoLetter{0x80398DD0};

constexpr s32 kBlinkPeriod = 20;

// At least 1 even for an empty list, so that count - 1 cannot wrap and move does not divide by 0.
u32 letter_count() { return std::max(1u, u32(std::strlen(name_letters.get()))); }

}  // namespace

GUEST_FUNCTION(8008E8A0, TextBox::construct)
void TextBox::construct(StringLabel* label_, RemoteChannel* controls_, GameString* name_) {
    FrameworkObject::construct();
    vtable = kTable;
    locked = blinking = 0;
    controls = controls_;
    label = label_;
    name = name_;
    length = name->size();
    // Begins on the end, so confirming at once keeps the name as it was handed in.
    choice = letter_count() - 1;
    auto add_text = [&](const char* text) {
        auto* added = create<TextObject>(text, kSmallFont, &current_draw_buffer_small);
        added->set_scale(kScale);
        children.append(added);
        return added;
    };
    letter = add_text(kNoLetter);
    caret = add_text(kCaret);
    show();
    repeater = create<InputRepeater>(controls, kLeftButton | kRightButton);
    children.append(repeater);
    actions.append(wait(1));
}

bool TextBox::is_at_end() { return choice == letter_count() - 1; }

GUEST_FUNCTION(8008EBD0, TextBox::update)
void TextBox::update() {
    if (locked == 0) read_buttons();
    if (state != kRunning) return;
    show();
    blinking = (blinking + 1) % kBlinkPeriod;
    if (blinking < kBlinkPeriod / 2) caret->hide();
    else caret->show();
}

void TextBox::read_buttons() {
    u32 pressed = controls->pressed() & (kConfirmButton | kCancelButton | kStartButton);
    if (pressed == kStartButton || (pressed == kConfirmButton && is_at_end())) end();
    else if (pressed == kConfirmButton) add_letter();
    else if (pressed == kCancelButton) delete_letter();
    else if (length < kMostLetters) move();
}

void TextBox::add_letter() {
    if (length >= kMostLetters) return;
    play_confirm_sound();
    *name += name_letters[choice];
    ++length;
    label->refresh_text();
    // A full name jumps to the end, where move no longer runs: the next confirm finishes, and
    // cancel takes a letter back.
    if (length == kMostLetters) choice = letter_count() - 1;
}

// The letter that goes is the one chosen next.
void TextBox::delete_letter() {
    if (length == 0) return;
    play_confirm_sound();
    --length;
    const char* letters = name_letters.get();
    // With letters ABCD, deleting C from AC makes choice 2; a letter that is not in the list gives
    // 0.
    const char* found = std::strchr(letters, (*name)[length]);
    choice = found ? u32(found - letters) : 0;
    *name = GameString(std::string_view(*name).substr(0, length));
    label->refresh_text();
}

void TextBox::move() {
    u32 side = repeater->buttons & (kLeftButton | kRightButton), count = letter_count();
    if (side != kLeftButton && side != kRightButton) return;
    // Adding count - 1 steps back without going below 0, as the numbers are unsigned: with 40
    // letters, left from 0 gives 39.
    choice = (choice + (side == kLeftButton ? count - 1 : 1)) % count;
    play_move_sound();
}

void TextBox::end() {
    play_confirm_sound();
    // The field is cleared and at most its size less one is copied, so the saved name ends in a
    // zero.
    std::memset(save_data->player_name, 0, sizeof save_data->player_name);
    std::strncpy(save_data->player_name, name->c_str(), sizeof save_data->player_name - 1);
    finish();
}

// Behind the name.
void TextBox::show() {
    char chosen[2] = {name_letters.get()[choice], 0};
    letter->set_text(is_at_end() ? static_cast<const char*>(kEnd) : chosen);
    Vec2 place = label->get_position() + Vec2{kLetterWidth * f32(length), kLetterY};
    letter->set_position(place);
    caret->set_position(place + Vec2{0, kCaretY});
}
