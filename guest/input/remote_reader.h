#pragma once

#include "guest/input/kpad_user.h"

// Refreshes four channels each retrace, with the buttons of the remotes.
struct RemoteReader : KpadUser {
    static constexpr Address kTable = 0x8029EF98, kHookTable = 0x8029EFAC;

    Ptr<RemoteChannel> channels;
    be_s32 count;  // what its user asked for; there are always four
    u8 first_update;

    void construct(s32 count);
    void* destroy(s32 flag);

    void on_retrace();
    s32 channel_count();
    RemoteChannel* channel(s32 index);
};
static_assert(sizeof(RemoteReader) == 44 && offsetof(RemoteReader, first_update) == 40);
