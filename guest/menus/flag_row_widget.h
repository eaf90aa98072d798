#pragma once

#include "guest/kernel/vector.h"
#include "guest/menus/widget.h"

// A row of letters, one for each button that a word may hold: a dash stands for those that it doesn't.
struct FlagRowWidget : Widget {
    static constexpr Address kTable = 0x80245100, kType = 0x80398F68;

    struct Button {
        be_u32 mask;  // 0 ends a table
        u8 letter;
    };

    Ptr<be_u32> buttons;
    be_u32 unused;
    GuestVector<Ptr<TextObject>> letters;
    Ptr<const Button> table;

    void construct(const char* name, const Vec2i& place, const Button* table, be_u32* buttons);
    void* destroy(s32 flag);

    void refresh();
    s32 input(u32 mask);  // changes these buttons -> whether that changed the word
};
static_assert(sizeof(FlagRowWidget) == 152 && sizeof(FlagRowWidget::Button) == 8);
