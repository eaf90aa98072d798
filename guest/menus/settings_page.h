#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"
#include "guest/menus/widget.h"
#include "guest/saves/save_data.h"

struct InputRepeater;
struct RemoteChannel;
struct TitleScreen;

// The game's settings. Its rows change the saved data itself; it is saved when the player leaves and something is
// different.
struct SettingsPage : FrameworkObject {
    static constexpr Address kTable = 0x80245568;

    Ptr<LockedList> elements;  // rests while another page is shown
    WidgetRows rows;
    Ptr<HelpTextHolder> help;
    be_s32 choice;
    Ptr<RemoteChannel> controls;
    Ptr<TitleScreen> owner;
    be_s32 music, effect;  // to listen to
    GameString name;       // of the player
    SaveData before;
    Ptr<InputRepeater> repeater;

    void construct(RemoteChannel* controls, TitleScreen* owner);
    void* destroy(s32 flag);

    void handle_input();  // its step

private:
    void add_rows();
    void add_row(Widget* row);
    void adjust_screen();
    void restore_defaults();
    void leave();
};
static_assert(sizeof(SettingsPage) == 4488 && offsetof(SettingsPage, name) == 156 &&
              offsetof(SettingsPage, before) == 168);
