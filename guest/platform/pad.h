#pragma once

#include "runtime/core/call.h"

// The console's older controllers and its keyboard. None is ever connected: whatever the player holds comes in as the
// remote, through kpad.h.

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

// Calls opened(result, user) before it returns; the game waits for that.
void usb_input_device_open(void* block, Address opened, be_u32* user);
s32 usb_input_init(void* work_area, Address attach, Address detach, Address key);  // 0: there is a keyboard
void usb_input_configure();
void usb_input_get_channel_word(u32 channel, be_u32* word);
void usb_input_rearm_alarm(u32 channel, u32 bits);
