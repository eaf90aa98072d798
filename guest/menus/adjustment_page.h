#pragma once

#include "guest/menus/widget.h"

struct InputRepeater;
struct RemoteChannel;
struct TitleScreen;

// The size and place of the picture, and how high the texts and the gauge stand in play.
struct AdjustmentPage : FrameworkObject {
    static constexpr Address kTable = 0x80245528;

    enum Command : s32 { kLeave = -1, kRestoreDefaults = 10 };

    Ptr<LockedList> elements;
    Ptr<TitleScreen> owner;
    WidgetRows rows;
    be_s32 choice;
    Ptr<RemoteChannel> controls;
    Ptr<InputRepeater> repeater;

    void construct(RemoteChannel* controls, TitleScreen* owner);
    void* destroy(s32 flag);

    void place_cursor();
    void update();  // its step

private:
    void add_rows();
    void restore_defaults();
    void leave();
};
static_assert(sizeof(AdjustmentPage) == 148 && offsetof(AdjustmentPage, repeater) == 144);
