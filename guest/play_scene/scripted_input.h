#pragma once

#include "guest/input/kpad_user.h"

struct PlayerObject;

// Plays a demonstration: each retrace it fills its channel with what a player would hold.
struct ScriptedInput : KpadUser {
    static constexpr Address kTable = 0x80243E58, kHookTable = 0x80243E6C;

    enum CommandKind : u32 { kEnd, kWait, kCollectItems, kUseGauge };
    struct Command {
        be_u32 kind;
        be_u32 argument;  // how many frames, how many items
    };

    Ptr<PlayerObject> player;
    Ptr<RemoteChannel> own_channel;
    u8 holds_fire;
    be_s32 fire_countdown;  // to the next shot
    u8 fires_always;
    be_u32 item_countdown;  // the player gets an item each time that it can be divided by 8
    be_u32 wait;
    Ptr<const Command> next;  // null: the script has ended

    void construct();
    void* destroy(s32 flag);

    void start(const Command* script);
    s32 channel_count() { return 1; }
    RemoteChannel* channel(s32) { return own_channel; }
    void step();

private:
    u32 follow_script();
};
static_assert(sizeof(ScriptedInput) == 64 && offsetof(ScriptedInput, item_countdown) == 52);
