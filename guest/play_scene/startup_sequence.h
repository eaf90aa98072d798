#pragma once

#include "guest/kernel/framework_object.h"

struct ModelInstanceB;
struct RemoteChannel;

// What the player sees first: a picture, and over it one that asks for a button, which comes and goes.
struct StartupSequence : FrameworkObject {
    static constexpr Address kTable = 0x80243B10;

    enum Phase : s32 { kStarting, kWaiting, kShowingMaker, kDone };

    be_u32 unused;
    Ptr<ModelInstanceB> prompt;
    Ptr<LockedList> pictures;
    Ptr<RemoteChannel> channel;
    be_s32 phase;
    Ptr<LockedList> blinking;  // of the prompt; when it ends, so does the sequence

    void construct();
    void* destroy(s32 flag);

    void step();
    void start();
    void wait_for_button();
    void show_maker();
};
static_assert(sizeof(StartupSequence) == 136 && offsetof(StartupSequence, phase) == 128);
