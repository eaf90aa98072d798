/*
 * Builds each frame's button word from new presses and timed repeats, with a countdown for each of
 * four buttons. A page should read the word after the update.
 */
#include "guest/menus/input_repeater.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"

constexpr Table<be_u32> kRepeating{0x802310D0};
constexpr s32 kFirstDelay = 10, kDelay = 4;

GUEST_FUNCTION(8008C060, InputRepeater::construct)
void InputRepeater::construct(RemoteChannel* controls_, u32 mask_) {
    TaskNode::construct(kTable);
    controls = controls_;
    for (be_s32& countdown : each(countdowns)) countdown = 0;
    buttons = 0;
    mask = mask_;
}

GUEST_FUNCTION(8008C0C0, InputRepeater::update)
void InputRepeater::update() {
    u32 pressed = controls->pressed();
    buttons = pressed & ~(kLeftButton | kRightButton);
    for (u32 i : times(4u)) {
        u32 button = kRepeating[i];
        if (!(button & mask)) continue;
        // Pressed in frame 0, a held button acts again in frames 10, 14 and 18. One already held
        // at construction counts down from 0 past the test, so it waits for a new press.
        if (button & pressed) countdowns[i] = kFirstDelay;
        else if (!(button & controls->held) || --countdowns[i] != 0) continue;
        else countdowns[i] = kDelay;
        buttons |= button;
    }
}
