#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vector.h"

struct InputRepeater;
struct ModelInstance;
struct RemoteChannel;
struct TitleScreen;
struct Widget;

// The size and place of the picture, and how high the texts and the gauge stand in play.
struct AdjustmentPage : FrameworkObject {
    static constexpr Address kTable = 0x80245528;

    enum Command : s32 { kLeave = -1, kRestoreDefaults = 10 };

    Ptr<LockedList> elements;
    Ptr<TitleScreen> owner;
    GuestVector<Ptr<Widget>> rows;
    Ptr<ModelInstance> cursor;
    be_s32 choice;
    Ptr<RemoteChannel> controls;
    Ptr<InputRepeater> repeater;

    void construct(RemoteChannel* controls, TitleScreen* owner);
    void* destroy(s32 flag);

    void update();  // its step
    void place_cursor();

private:
    void add_title();
    void add_rows();
    void restore_defaults();
    void leave();
};
static_assert(sizeof(AdjustmentPage) == 148 && offsetof(AdjustmentPage, repeater) == 144);
