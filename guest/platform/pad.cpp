#include "guest/platform/pad.h"

#include "runtime/core/loops.h"

namespace {

constexpr s8 kNoController = -1;
constexpr s32 kNoKeyboard = 1;

}  // namespace

void PADInit() {}
void PADReset(u32) {}
void PADRecalibrate(u32) {}
void pad_clamp_sticks(PADStatus*, u32) {}

u32 PADRead(PADStatus* ports) {
    for (PADStatus& port : each(ports, 4)) {
        port = {};
        port.error = kNoController;
    }
    return 0;
}

void usb_input_device_open(void*, Address opened, be_u32* user) { call_address<void, s32, be_u32*>(opened, 0, user); }
s32 usb_input_init(void*, Address, Address, Address) { return kNoKeyboard; }
void usb_input_configure() {}
void usb_input_get_channel_word(u32, be_u32* word) { *word = 0; }
void usb_input_rearm_alarm(u32, u32) {}
