#pragma once

#include "guest/input/input_handlers.h"
#include "guest/kernel/map.h"

// What the player's ship is driven by: one channel, whose buttons the handlers make anew in each game update.
struct InputRouter : KpadUser {
    static constexpr Address kTable = 0x80246758, kHookTable = 0x8024676C;

    RemoteChannel own_channel;
    GuestMap<be_s32, Ptr<InputHandler>> handlers;  // in the order of their keys
    u8 disabled;

    void construct();
    void* destroy(s32 flag);

    void add_handler(s32 key, InputHandler* handler);  // from now on the router's
    void update();
    s32 channel_count();
    RemoteChannel* channel(s32 index);
};
static_assert(sizeof(InputRouter) == 288 && offsetof(InputRouter, handlers) == 272 &&
              offsetof(InputRouter, disabled) == 284);
