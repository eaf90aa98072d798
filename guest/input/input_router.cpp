/*
 * Drives one channel from a chain of handlers: update starts with an empty button word, gives each
 * handler the result of the one before, and applies the last result to own_channel. Handlers
 * belong to the router once added and are destroyed with it.
 */
#include "guest/input/input_router.h"

constexpr Constant<f32> kPointerAtRest{0x8039CEF8};

GUEST_FUNCTION(800AC3E0, InputRouter::construct)
void InputRouter::construct() {
    KpadUser::construct(0);
    vtable = kTable;
    hook.vtable = kHookTable;
    own_channel.construct();
    handlers.construct();
    disabled = 0;
}

GUEST_FUNCTION(800AC460, InputRouter::destroy)
GUEST_FUNCTION(800ADCC0, ThroughHook<&InputRouter::destroy>::call)
void* InputRouter::destroy(s32 flag) {
    for (auto& [key, handler] : handlers)
        if (handler) handler->call<InputHandler::vt::destroy>(1);
    handlers.destroy(-1);
    // -1 destroys without freeing, because the channel is part of the router's own memory.
    own_channel.destroy(-1);
    return KpadUser::destroy(flag);
}

GUEST_FUNCTION(800AC7F0, InputRouter::add_handler)
void InputRouter::add_handler(s32 key, InputHandler* handler) { handlers[key] = handler; }

GUEST_FUNCTION(800AC910, InputRouter::update)
void InputRouter::update() {
    // While disabled, the channel keeps its held and previous words unchanged.
    if (disabled) return;
    u32 buttons = 0;
    for (auto& [key, handler] : handlers) buttons = handler->call<InputHandler::vt::process>(buttons);
    RemoteState state{};
    state.buttons = buttons;
    state.pointer_x = state.pointer_y = kPointerAtRest;
    apply_remote_state(&own_channel, &state);
}

GUEST_FUNCTION(800AC8F0, InputRouter::channel_count)
s32 InputRouter::channel_count() { return 1; }

GUEST_FUNCTION(800AC900, InputRouter::channel)
RemoteChannel* InputRouter::channel(s32 index) { return &own_channel + index; }
