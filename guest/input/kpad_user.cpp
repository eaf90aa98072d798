/*
 * Translates what a remote and its Classic Controller report into one common button word, stick
 * positions and screen coordinates. kpad_update fills a RemoteState from the manager's records,
 * and apply_remote_state moves such a state into a channel. KpadUser itself offers no channels;
 * derived classes supply their own.
 */
#include "guest/input/kpad_user.h"

#include "guest/input/kpad_manager.h"
#include "guest/platform/button_map.h"

namespace {

constexpr Constant<f32> kHalfHeight{0x8039CFAC}, kHalfWidth{0x8039CFB0};

constexpr ButtonPair kUpright[] = {
    {kRemoteA, kReaderA},         {kRemoteB, kReaderB},       {kRemote1, kReaderX},       {kRemote2, kReaderY},
    {kRemoteRight, kReaderRight}, {kRemoteLeft, kReaderLeft}, {kRemoteUp, kReaderUp},     {kRemoteDown, kReaderDown},
    {kRemoteMinus, kReaderMinus}, {kRemotePlus, kReaderPlus}, {kRemoteHome, kReaderHome},
};
// Held sideways, the remote is turned by a quarter, so the directions turn with it: its right
// becomes up, its up left, its left down and its down right. 1 and 2 take over A and B.
constexpr ButtonPair kSideways[] = {
    {kRemote1, kReaderA},         {kRemote2, kReaderB},       {kRemoteA, kReaderX},       {kRemoteB, kReaderY},
    {kRemoteDown, kReaderRight},  {kRemoteUp, kReaderLeft},   {kRemoteRight, kReaderUp},  {kRemoteLeft, kReaderDown},
    {kRemoteMinus, kReaderMinus}, {kRemotePlus, kReaderPlus}, {kRemoteHome, kReaderHome},
};
constexpr ButtonPair kClassicButtons[] = {
    {kClassicA, kReaderA},       {kClassicB, kReaderB},         {kClassicX, kReaderX},
    {kClassicY, kReaderY},       {kClassicRight, kReaderRight}, {kClassicLeft, kReaderLeft},
    {kClassicUp, kReaderUp},     {kClassicDown, kReaderDown},   {kClassicR, kReaderR},
    {kClassicL, kReaderL},       {kClassicMinus, kReaderMinus}, {kClassicPlus, kReaderPlus},
    {kClassicHome, kReaderHome},
};

}  // namespace

GUEST_FUNCTION(800BC2D0, KpadUser::construct)
void KpadUser::construct(u32 at_front) {
    TaskNode::construct(kTable);
    hook.construct(at_front, 0);
    hook.vtable = kHookTable;
    sideways = 0;
    // Makes sure that kpad_manager exists before kpad_update uses it.
    kpad_start();
}

GUEST_FUNCTION(800BC3F0, KpadUser::destroy)
GUEST_FUNCTION(800BD000, ThroughHook<&KpadUser::destroy>::call)
void* KpadUser::destroy(s32 flag) {
    hook.destroy(0);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800BC2A0, KpadUser::set_sideways)
void KpadUser::set_sideways(u32 value) { sideways = value; }

GUEST_FUNCTION(800BC2B0, KpadUser::channel_count)
s32 KpadUser::channel_count() { return 0; }

GUEST_FUNCTION(800BC2C0, KpadUser::channel)
RemoteChannel* KpadUser::channel(s32) { return nullptr; }

GUEST_FUNCTION(800BC110, KpadUser::apply_remote_state)
void KpadUser::apply_remote_state(RemoteChannel* channel, const RemoteState* state) {
    remote_state_from_kpad(channel, state);
}

// What the tables of these classes hold where a class does nothing.
GUEST_FUNCTION(800BCFF0, TaskNode::nothing)
GUEST_FUNCTION(800AD670, TaskNode::nothing)
GUEST_FUNCTION(800ADCB0, TaskNode::nothing)

GUEST_FUNCTION(800BC450, kpad_update)
void kpad_update(KpadUser* user, s32 channel, RemoteState* state) {
    // Reads the remotes if nobody has done so in this frame; otherwise it returns at once and the
    // records stand.
    kpad_manager->on_retrace();
    const KPADStatus& status = state->status = kpad_manager->records[channel];
    u32 buttons = user->sideways ? map_buttons(kSideways, status.held) : map_buttons(kUpright, status.held);
    if (status.type == kWithClassic && status.error == 0) {
        // Added to the remote's own buttons, so either device can press the same reader button.
        buttons |= map_buttons(kClassicButtons, status.classic.held);
        state->left_x = status.classic.left_x;
        // The sign changes because down is positive in RemoteState: 0.5 becomes -0.5.
        state->left_y = -status.classic.left_y;
        state->right_x = status.classic.right_x;
        state->right_y = -status.classic.right_y;
    } else {
        state->left_x = state->left_y = state->right_x = state->right_y = kStickAtRest;
    }
    // Without a valid pointer the coordinates in state stay as the caller left them, and the
    // missing kPointerButton says not to use them.
    if (status.pointer_valid) {
        buttons |= kPointerButton;
        // Maps -1 to 0, 0 to the middle and 1 to the full width.
        state->pointer_x = status.pointer_x * kHalfWidth + kHalfWidth;
        state->pointer_y = status.pointer_y * kHalfHeight + kHalfHeight;
    }
    state->buttons = buttons;
}
