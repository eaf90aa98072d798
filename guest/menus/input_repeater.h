#pragma once

#include "guest/kernel/lists.h"

struct RemoteChannel;

// Tells a page which buttons act in this frame: those newly pressed, and those of its mask again and again while they
// are held. Left and right count only so.
struct InputRepeater : TaskNode {
    static constexpr Address kTable = 0x802455CC;

    Ptr<RemoteChannel> controls;
    be_s32 countdowns[4];  // for each button that can repeat
    be_u32 buttons;        // of this frame
    be_u32 mask;

    void construct(RemoteChannel* controls, u32 mask);
    void update();
};
static_assert(sizeof(InputRepeater) == 44);
