#pragma once

#include "guest/menus/widget.h"

struct RemoteChannel;

// Which buttons of a kind of controller do what in play. On an action's row, each button switches itself on or off.
struct ButtonAssignPage : FrameworkObject {
    static constexpr Address kTable = 0x802450B8;

    enum Command : s32 { kRestoreDefaults = 1, kLeave };

    Ptr<RemoteChannel> controls;
    Ptr<LockedList> elements;
    WidgetRows rows;  // the actions first
    be_s32 choice;
    be_s32 controller;

    void construct(RemoteChannel* controls, s32 controller);
    void* destroy(s32 flag);

    void place_cursor();
    void update();  // its step

private:
    void add_title();
    void add_rows();
    void switch_button(u32 button);
    void restore_defaults();
};
static_assert(sizeof(ButtonAssignPage) == 144 && offsetof(ButtonAssignPage, choice) == 136);
