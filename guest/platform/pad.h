#pragma once

#include "runtime/core/call.h"

// The console's older controllers and its keyboard. None is ever connected: whatever the player holds comes in as the
// remote, through kpad.h.

// clang-format off
enum PadButton : u16 {
    kPadLeft = 0x1, kPadRight = 0x2, kPadDown = 0x4, kPadUp = 0x8,
    kPadZ = 0x10, kPadR = 0x20, kPadL = 0x40, kPadA = 0x100, kPadB = 0x200, kPadX = 0x400, kPadY = 0x800,
    kPadStart = 0x1000,
};
// clang-format on

struct PADStatus {
    be_u16 buttons;
    s8 stick_x, stick_y, c_stick_x, c_stick_y;
    u8 trigger_left, trigger_right, analog_a, analog_b;
    s8 error;  // 0: connected, -1: no controller
    u8 unused;
};
static_assert(sizeof(PADStatus) == 12);

void PADInit();
u32 PADRead(PADStatus* ports);  // four of them
void PADReset(u32 ports);
void PADRecalibrate(u32 ports);
void pad_clamp_sticks(PADStatus* ports, u32 mode);

struct KeyEvent {
    u8 keyboard;
    u8 key;        // its number among the keys of USB keyboards
    be_u32 state;  // bit 0: down
    be_u32 unused;
    be_u16 character;
};
static_assert(sizeof(KeyEvent) == 16 && offsetof(KeyEvent, character) == 12);

// Calls opened(result, user) before it returns; the game waits for that.
void usb_input_device_open(void* block, Address opened, be_u32* user);
s32 usb_input_init(void* work_area, Address attach, Address detach, Address key);  // 0: there is a keyboard
void usb_input_configure();
void usb_input_get_channel_word(u32 channel, be_u32* word);
void usb_input_rearm_alarm(u32 channel, u32 bits);
