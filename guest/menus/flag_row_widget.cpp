/*
 * Shows a caller's button word as letters and flips its bits on input. The letters and the table
 * share their indices, and the word itself is the only state, so refresh must follow each change.
 */
#include "guest/menus/flag_row_widget.h"

constexpr Text kAtFirst{0x80399060};

GUEST_FUNCTION(8008D860, FlagRowWidget::construct)
void FlagRowWidget::construct(const char* name_, const Vec2i& place_, const Button* table_, be_u32* buttons_) {
    Widget::construct(name_, place_);
    buttons = buttons_;
    vtable = kTable;
    table = table_;
    // The size is read before the push, so the letters stand at 240, 272, 304 and so on.
    for (const Button* button = table; button->mask != 0; ++button, irq_check())
        letters.push_back(add_text(kAtFirst, place + Vec2i{240 + 32 * s32(letters.size()), 0}));
    call<vt::refresh>();
}

GUEST_FUNCTION(8009CFB0, FlagRowWidget::destroy)
void* FlagRowWidget::destroy(s32 flag) {
    letters.destroy(-1);
    return Widget::destroy(flag);
}

GUEST_FUNCTION(8008DD70, FlagRowWidget::refresh)
void FlagRowWidget::refresh() {
    for (u32 i : times(letters.size())) {
        char letter[2] = {*buttons & table[i].mask ? char(table[i].letter) : '-', 0};
        letters[i]->set_text(letter);
    }
}

GUEST_FUNCTION(8009C4D0, FlagRowWidget::input)
s32 FlagRowWidget::input(u32 mask) {
    u32 before = *buttons;
    for (u32 i : times(letters.size()))
        if (table[i].mask & mask) *buttons ^= table[i].mask;
    call<vt::refresh>();
    // Bits that aren't in the table change nothing and give 0.
    return *buttons != before;
}
