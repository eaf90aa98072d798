/*
 * Turns key events from the keyboard library into a word of held controller buttons. keyboard_open
 * has to succeed first; the callbacks it registers then set and clear bits in keyboard_buttons,
 * and keyboard_read hands the word out, thinning fire and missile buttons while keyboard_throttle
 * is set.
 */
#include "guest/input/keyboard.h"

#include "guest/input/controller_buttons.h"
#include "guest/kernel/heap.h"
#include "guest/platform/os.h"
#include "guest/platform/pad.h"

namespace {

struct KeyButton {
    u8 key;
    be_u32 buttons;
};

constexpr Table<KeyButton> kKeyButtons{0x80231300};
constexpr u32 kKeyCount = 14;
constexpr Global<be_u32> keyboard_open_flag{0x8039A940};
constexpr Global<OSMutex> keyboard_mutex{0x802D7FE0};
constexpr Address kWorkArea = 0x802D7FF8;
constexpr u32 kBlockSize = 15072;  // for the keyboard library, for good

constexpr u8 kCapsLock = 0x39, kNumLock = 0x53;
constexpr u16 kLockCharacter = 0xF021;
constexpr u32 kThrottled = kFireButton | kMissileButton, kThrottleFrames = 6;

void input_static_init() { OSInitMutex(&keyboard_mutex); }

void keyboard_open_done(s32, be_u32* flag) { *flag = 1; }

// Keys that are held while a keyboard comes or goes are let go: nobody would report their release.
void keyboard_attach_event(const u8* keyboard) {
    keyboard_buttons = 0;
    if (*keyboard == 0) keyboard_throttle = 0;
}

void show_locks(u32 keyboard) {
    be_u32 word;
    usb_input_get_channel_word(keyboard, &word);
    // The shift binds before the mask, so bits 8 to 10 are passed on: a word of 0x500 gives 5.
    usb_input_rearm_alarm(keyboard, word >> 8 & 7);
}

void keyboard_key_event(const KeyEvent* event) {
    if (event->key == kCapsLock || event->key == kNumLock || event->character == kLockCharacter)
        show_locks(event->keyboard);
    for (const KeyButton& row : each(kKeyButtons.begin(), kKeyCount)) {
        if (row.key != event->key) continue;
        // Bit 0 of the state tells a press from a release. Keys without a row never get here and
        // change nothing.
        if (event->state & 1) keyboard_buttons.get() |= row.buttons;
        else keyboard_buttons.get() &= ~row.buttons;
        return;
    }
}

}  // namespace

GUEST_FUNCTION(800ADCA0, input_static_init)
GUEST_FUNCTION(800ACC00, keyboard_open_done)
GUEST_FUNCTION(800AD540, keyboard_attach_event)
GUEST_FUNCTION(800AD560, keyboard_attach_event)
GUEST_FUNCTION(800AD580, keyboard_key_event)

void keyboard_open() {
    // Cleared before the open, because keyboard_open_done, passed by its guest address, sets it
    // and the loop below waits for that.
    keyboard_open_flag = 0;
    usb_input_device_open(heap_b_alloc(kBlockSize), 0x800ACC00, &keyboard_open_flag);
    while (!keyboard_open_flag) irq_check();
    if (usb_input_init(at(kWorkArea), 0x800AD540, 0x800AD560, 0x800AD580) != 0) return;
    keyboard_ready = 1;
    usb_input_configure();
}

u32 keyboard_read(be_u32& repeat_counter) {
    if (!keyboard_ready) return 0;
    OSLockMutex(&keyboard_mutex);
    u32 buttons = keyboard_buttons;
    OSUnlockMutex(&keyboard_mutex);
    if (!keyboard_throttle || !(buttons & kThrottled)) {
        // Starting again from zero lets the next throttled press through at once.
        repeat_counter = 0;
        return buttons;
    }
    // The counter runs 0, 1, 2, 3, 4, 5 and back to 0, and only a call that finds 0 keeps the
    // throttled buttons. Other buttons pass in each call.
    if (repeat_counter != 0) buttons &= ~kThrottled;
    repeat_counter = (repeat_counter + 1) % kThrottleFrames;
    return buttons;
}
