/*
 * Declares a row that edits a name held elsewhere: it keeps pointers to the string, to the label
 * that shows it and to the page whose actions take the text box.
 */
#pragma once

#include "guest/kernel/strings.h"
#include "guest/menus/widget.h"

struct SettingsPage;
struct StringLabel;

// The player's name: whoever confirms it enters another one.
struct NameWidget : Widget {
    static constexpr Address kTable = 0x80244C68;

    Ptr<StringLabel> value_text;
    Ptr<GameString> value;
    Ptr<SettingsPage> page;

    void construct(SettingsPage* page, const char* name, const Vec2i& place, GameString* value);

    void refresh();
    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(NameWidget) == 140);
