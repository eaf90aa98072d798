#pragma once

#include "guest/platform/kpad.h"
#include "guest/platform/pad.h"

// The button word that scenes, menus and the player read: all kinds of controllers at once. Most buttons have a bit of
// their own, so that the player can choose what they do; those that confirm or cancel in menus set that bit too.
// clang-format off
enum ControllerButton : u32 {
    kUpButton = 0x1, kDownButton = 0x2, kLeftButton = 0x4, kRightButton = 0x8,
    kFireButton = 0x10, kMissileButton = 0x20, kGaugeButton = 0x40,  // in play, as the player has assigned them
    kStartButton = 0x80,

    k1Button = 0x100, k2Button = 0x200, kAButton = 0x400, kBButton = 0x800,  // of the remote
    kClassicAButton = 0x4000, kClassicBButton = 0x8000, kClassicXButton = 0x10000, kClassicYButton = 0x20000,
    kClassicLButton = 0x40000, kClassicRButton = 0x80000,
    kNunchukCButton = 0x100000, kNunchukZButton = 0x200000,
    kPadAButton = 0x400000, kPadBButton = 0x800000, kPadXButton = 0x1000000, kPadYButton = 0x2000000,
    kPadLButton = 0x4000000, kPadRButton = 0x8000000, kPadZButton = 0x10000000,

    kCancelButton = 0x20000000, kConfirmButton = 0x40000000, kHomeButton = 0x80000000,

    kDirectionButtons = kUpButton | kDownButton | kLeftButton | kRightButton,
};
// clang-format on

enum DeviceKind : u32 { kNoRemote, kRemoteOnly, kRemoteAndClassic, kRemoteAndNunchuk };

DeviceKind device_kind(const KPADStatus& status);
u32 remote_buttons(const KPADStatus& status);
u32 pad_buttons(const PADStatus& status);  // of a connected one
