#pragma once

#include "guest/menus/widget.h"

// A row of the settings that does something when it is confirmed: the page learns which.
struct ActionButtonWidget : Widget {
    static constexpr Address kTable = 0x80244C10;

    enum Action : s32 { kControllers, kAdjustment, kDefaults, kBack };
    enum Command : s32 { kLeave = -1, kAdjust = 1, kRestoreDefaults, kShowControllers };  // to the page
    enum Help : s32 { kUsualHelp = -1, kDefaultsHelp = 24, kAdjustmentHelp, kControllersHelp };

    be_s32 action;
    be_s32 help;

    void construct(const char* name, const Vec2i& place, s32 action, s32 help);

    s32 input(u32 buttons);
    void show_help();
};
static_assert(sizeof(ActionButtonWidget) == 136);
