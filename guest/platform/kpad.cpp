#include "guest/platform/kpad.h"

#include "guest/platform/button_map.h"
#include "runtime/shell/input.h"
#include "runtime/shell/settings.h"

#include <cmath>
#include <cstring>

namespace {

// The remote alone is held sideways: its pad's right points up.
constexpr ButtonPair kSideways[] = {
    {kUp, kRemoteRight},  {kDown, kRemoteLeft},   {kLeft, kRemoteUp},   {kRight, kRemoteDown},
    {kA, kRemote2},       {kB, kRemote1},         {kX, kRemoteA},       {kY, kRemoteB},
    {kPlus, kRemotePlus}, {kMinus, kRemoteMinus}, {kHome, kRemoteHome},
};
constexpr ButtonPair kUpright[] = {
    {kUp, kRemoteUp},     {kDown, kRemoteDown},   {kLeft, kRemoteLeft}, {kRight, kRemoteRight}, {kA, kRemoteA},
    {kB, kRemoteB},       {kX, kRemote1},         {kY, kRemote2},       {kL, kRemoteZ},         {kR, kRemoteC},
    {kPlus, kRemotePlus}, {kMinus, kRemoteMinus}, {kHome, kRemoteHome},
};
constexpr ButtonPair kClassicButtons[] = {
    {kUp, kClassicUp},     {kDown, kClassicDown},   {kLeft, kClassicLeft}, {kRight, kClassicRight}, {kA, kClassicA},
    {kB, kClassicB},       {kX, kClassicX},         {kY, kClassicY},       {kL, kClassicL},         {kR, kClassicR},
    {kPlus, kClassicPlus}, {kMinus, kClassicMinus}, {kHome, kClassicHome},
};

// A remote alone has no stick: the host's becomes one of eight directions.
u32 directions(f32 x, f32 y) {
    f32 length = std::hypot(x, y), edge = 0.3827f * length;  // the sine of 22.5 degrees
    if (length < 0.5f) return 0;
    return kLeft * (x < -edge) | kRight * (x > edge) | kDown * (y < -edge) | kUp * (y > edge);
}

// No pad can be pressed left and right at once, but keys can.
u32 without_opposites(u32 buttons) {
    for (u32 pair : {kLeft | kRight, kDown | kUp})
        if ((buttons & pair) == pair) buttons &= ~pair;
    return buttons;
}

void set_stick(be_f32& stick_x, be_f32& stick_y, f32 x, f32 y) {
    f32 length = std::fmax(std::hypot(x, y), 1.0f);
    stick_x = x / length;
    stick_y = y / length;
}

// The words held, pressed and released, in this order in the record.
void set_buttons(be_u32* words, u32 now, u32& before) {
    words[0] = now;
    words[1] = now & ~before;
    words[2] = before & ~now;
    before = now;
}

void add_nunchuk(KPADStatus& status, const HostInput& input) {
    set_stick(status.nunchuk.stick_x, status.nunchuk.stick_y, input.left_x, input.left_y);
}

void add_classic(KPADStatus& status, const HostInput& input) {
    static u32 before;
    auto& classic = status.classic;
    set_buttons(&classic.held, map_buttons(kClassicButtons, input.buttons), before);
    set_stick(classic.left_x, classic.left_y, input.left_x, input.left_y);
    set_stick(classic.right_x, classic.right_y, input.right_x, input.right_y);
    classic.left_trigger = input.buttons & kL ? 1 : 0;
    classic.right_trigger = input.buttons & kR ? 1 : 0;
}

// A remote that lies still, with its extension.
KPADStatus remote_status(HostInput input) {
    static u32 before;
    if (g_cfg.controls == kRemote) input.buttons |= directions(input.left_x, input.left_y);
    input.buttons = without_opposites(input.buttons);
    KPADStatus status{};
    status.acceleration[1] = -1;
    status.acceleration_length = 1;
    status.horizon[0] = 1;
    status.vertical_acceleration[1] = -1;
    status.type = u8(g_cfg.controls);
    u32 held = 0;
    switch (g_cfg.controls) {
    case kRemote:
        held = map_buttons(kSideways, input.buttons);
        status.format = 1;
        break;
    case kNunchuk:
        held = map_buttons(kUpright, input.buttons);
        add_nunchuk(status, input);
        status.format = 4;
        break;
    case kClassic:
        add_classic(status, input);
        status.format = 7;
        break;
    }
    set_buttons(&status.held, held, before);
    return status;
}

}  // namespace

void WPADRegisterAllocator(Address, Address) {}
void WPADDisconnect(s32) {}
void KPADInit() {}
void KPADEnableDPD(s32) {}
void KPADDisableDPD(s32) {}
void kpad_set_ext_read_flag() {}

s32 WPADProbe(s32 channel, be_u32* type) {
    constexpr s32 kNoController = -1;
    if (channel != 0) return kNoController;
    *type = g_cfg.controls;
    return 0;
}

// The HOME menu reads a second time in a frame, for a history of records: it gets the frame's own record again, so that
// it takes no press away from the game's next read.
u32 KPADRead(s32 channel, KPADStatus* records, u32 wanted) {
    static KPADStatus latest;
    if (channel != 0 || !records || wanted == 0) return 0;
    if (wanted == 1) latest = remote_status(input_read());
    std::memcpy(records, &latest, offsetof(KPADStatus, classic) + sizeof(KPADStatus::classic));
    return 1;
}
