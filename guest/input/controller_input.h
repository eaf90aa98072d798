#pragma once

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_reader.h"

// What scenes and menus read: each of its channels joins all controllers of that number in one button word, a
// ControllerButton each. The player's is channel 0.
struct ControllerInput : RemoteReader {
    static constexpr Address kTable = 0x802465A0, kHookTable = 0x802465B4;

    u8 first_pad_update;
    be_u32 device_kinds[4];  // a DeviceKind for each remote
    u8 pads_present[4];
    be_u32 keyboard_repeat;

    void construct();
    void* destroy(s32 flag);

    void pad_update();
};
static_assert(sizeof(ControllerInput) == 68 && offsetof(ControllerInput, first_pad_update) == 41 &&
              offsetof(ControllerInput, pads_present) == 60);

RemoteChannel* add_controls(LockedList* list);  // adds a ControllerInput to a scene's objects -> the player's channel
