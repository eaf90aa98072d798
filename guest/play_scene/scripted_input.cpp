/*
 * Turns a list of commands into the buttons of one controller channel. start sets the script, and
 * each step combines the fire button, timed item pickups and what follow_script returns, then
 * writes the result into own_channel. The channel is created in construct and destroyed in
 * destroy, after the hook that drives step is disabled.
 */
#include "guest/play_scene/scripted_input.h"

#include "guest/input/controller_buttons.h"
#include "guest/object_framework/drop_item.h"
#include "guest/player/player_object.h"

constexpr Address kChannelTable = 0x80243EC0;
constexpr u32 kItemInterval = 8;
constexpr s32 kShotInterval = 15;

void ScriptedInput::construct() {
    KpadUser::construct(0);
    vtable = kTable;
    hook.vtable = kHookTable;
    player = nullptr;
    holds_fire = fires_always = 0;
    fire_countdown = 0;
    // Clears the script and its counters, so a step before any script is set presses no script
    // buttons.
    start(nullptr);
    own_channel = create<RemoteChannel>();
    own_channel->vtable = kChannelTable;
    hook.enable();
}

GUEST_FUNCTION(80087120, RemoteChannel::destroy)

GUEST_FUNCTION(80087080, ScriptedInput::destroy)
GUEST_FUNCTION(80088570, ThroughHook<&ScriptedInput::destroy>::call)
void* ScriptedInput::destroy(s32 flag) {
    hook.disable();
    if (own_channel) own_channel->destroy(1);
    return KpadUser::destroy(flag);
}

void ScriptedInput::start(const Command* script) {
    next = script;
    wait = 0;
    item_countdown = 0;
}

GUEST_FUNCTION(80087330, TaskNode::nothing)
GUEST_FUNCTION(80087340, ScriptedInput::channel_count)
GUEST_FUNCTION(80086660, ScriptedInput::channel)

GUEST_FUNCTION(80087180, ScriptedInput::step)
GUEST_FUNCTION(80088560, ThroughHook<&ScriptedInput::step>::call)
void ScriptedInput::step() {
    if (player) holds_fire = u8(fires_while_held(player, player->shot_type()));
    RemoteState state{};
    state.buttons = kMissileButton;
    if (holds_fire || fires_always) state.buttons |= kFireButton;
    // Without held fire the button goes down in one step of 16: the counter is set to 15, takes 15
    // steps to reach 0, and the next one fires. While fire is held, the counter stands still.
    if (!holds_fire && fire_countdown-- == 0) {
        fire_countdown = kShotInterval;
        state.buttons |= kFireButton;
    }
    if (item_countdown != 0) {
        // An argument of 3 starts the countdown at 24, and items come at 24, 16 and 8.
        if (item_countdown % kItemInterval == 0 && player) player->collect_item(DropItem::kGaugeStep);
        --item_countdown;
    }
    state.buttons |= follow_script();
    remote_state_from_kpad(own_channel, &state);
}

// -> the buttons that the script presses in this frame
u32 ScriptedInput::follow_script() {
    if (!next) return 0;
    if (wait != 0) {
        --wait;
        return 0;
    }
    const Command& command = *next;
    next = next + 1;
    switch (command.kind) {
    case kEnd: next = nullptr; break;
    case kWait: wait = command.argument; break;
    // The wait is as long as the countdown, so the next command is read after the last item.
    case kCollectItems: item_countdown = wait = kItemInterval * command.argument; break;
    case kUseGauge: return kGaugeButton;
    }
    return 0;
}
