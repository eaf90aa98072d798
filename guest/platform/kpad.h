#pragma once

#include "runtime/core/call.h"

// The console's remote, alone (held sideways) or with one of two extensions. The player's keyboard or controller is
// the one on channel 0.

// clang-format off
enum RemoteButton : u32 {
    kRemoteLeft = 0x1, kRemoteRight = 0x2, kRemoteDown = 0x4, kRemoteUp = 0x8,
    kRemotePlus = 0x10, kRemote2 = 0x100, kRemote1 = 0x200, kRemoteB = 0x400, kRemoteA = 0x800,
    kRemoteMinus = 0x1000, kRemoteZ = 0x2000, kRemoteC = 0x4000, kRemoteHome = 0x8000,  // Z and C: on the Nunchuk
};

enum ClassicButton : u32 {
    kClassicUp = 0x1, kClassicLeft = 0x2, kClassicX = 0x8, kClassicA = 0x10, kClassicY = 0x20, kClassicB = 0x40,
    kClassicR = 0x200, kClassicPlus = 0x400, kClassicHome = 0x800, kClassicMinus = 0x1000, kClassicL = 0x2000,
    kClassicDown = 0x4000, kClassicRight = 0x8000,
};
// clang-format on

enum RemoteType : u8 { kRemoteAlone = 0, kWithNunchuk = 1, kWithClassic = 2 };

struct KPADStatus {
    be_u32 held, pressed, released;
    be_f32 acceleration[3], acceleration_length, acceleration_change;
    be_f32 pointer_x, pointer_y;
    be_f32 pointer_motion[3];
    be_f32 horizon[2], horizon_motion[3];
    be_f32 distance[3];
    be_f32 vertical_acceleration[2];
    u8 type;   // a RemoteType
    s8 error;  // 0: this record is good
    s8 pointer_valid;
    u8 format;
    union {
        struct {
            be_f32 stick_x, stick_y;
        } nunchuk;
        struct {
            be_u32 held, pressed, released;
            be_f32 left_x, left_y, right_x, right_y, left_trigger, right_trigger;
        } classic;
        u8 extension[80];
    };
};
static_assert(sizeof(KPADStatus) == 176 && offsetof(KPADStatus, type) == 92 && offsetof(KPADStatus, nunchuk) == 96);

void WPADRegisterAllocator(Address allocate, Address release);
s32 WPADProbe(s32 channel, be_u32* type);  // 0: a remote is there, and type says which
void WPADDisconnect(s32 channel);

void KPADInit();
u32 KPADRead(s32 channel, KPADStatus* records, u32 wanted);  // -> records written, at most 1
void KPADEnableDPD(s32 channel);
void KPADDisableDPD(s32 channel);
void kpad_set_ext_read_flag();
