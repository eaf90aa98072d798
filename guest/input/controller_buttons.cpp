#include "guest/input/controller_buttons.h"

#include "guest/platform/button_map.h"
#include "runtime/core/convert.h"

#include <cmath>

namespace {

constexpr Constant<f32> kPadStickRange{0x8039CEFC};
constexpr Constant<f32> kDeadZone{0x8039CF00};
constexpr Constant<f32> kHalfTurn{0x8039CF04}, kPi{0x8039CF08};  // degrees and radians
constexpr Constant<f32> kFirstSector{0x8039CF0C}, kHalfSector{0x8039CF10}, kSector{0x8039CF14};

// The buttons of eight directions, clockwise from the right.
constexpr Table<be_u32> kPadDirections{0x802312A0}, kNunchukDirections{0x802312C0}, kClassicDirections{0x802312E0};

// clang-format off
constexpr ButtonPair kPadButtons[] = {
    {kPadUp, kUpButton}, {kPadDown, kDownButton}, {kPadLeft, kLeftButton}, {kPadRight, kRightButton},
    {kPadA, kPadAButton | kConfirmButton}, {kPadB, kPadBButton | kCancelButton},
    {kPadX, kPadXButton}, {kPadY, kPadYButton}, {kPadL, kPadLButton}, {kPadR, kPadRButton}, {kPadZ, kPadZButton},
    {kPadStart, kStartButton},
};
constexpr ButtonPair kSidewaysButtons[] = {
    {kRemoteRight, kUpButton}, {kRemoteLeft, kDownButton}, {kRemoteUp, kLeftButton}, {kRemoteDown, kRightButton},
    {kRemote1, k1Button | kCancelButton}, {kRemote2, k2Button | kConfirmButton},
    {kRemoteA, kAButton}, {kRemoteB, kBButton}, {kRemotePlus, kStartButton}, {kRemoteHome, kHomeButton},
};
constexpr ButtonPair kNunchukButtons[] = {
    {kRemoteUp, kUpButton}, {kRemoteDown, kDownButton}, {kRemoteLeft, kLeftButton}, {kRemoteRight, kRightButton},
    {kRemoteA, kAButton | kConfirmButton}, {kRemoteB, kBButton | kCancelButton},
    {kRemote1, k1Button}, {kRemote2, k2Button}, {kRemoteC, kNunchukCButton}, {kRemoteZ, kNunchukZButton},
    {kRemotePlus, kStartButton}, {kRemoteHome, kHomeButton},
};
constexpr ButtonPair kClassicButtons[] = {
    {kClassicUp, kUpButton}, {kClassicDown, kDownButton}, {kClassicLeft, kLeftButton}, {kClassicRight, kRightButton},
    {kClassicA, kClassicAButton | kConfirmButton}, {kClassicB, kClassicBButton | kCancelButton},
    {kClassicX, kClassicXButton}, {kClassicY, kClassicYButton}, {kClassicL, kClassicLButton},
    {kClassicR, kClassicRButton}, {kClassicPlus, kStartButton}, {kClassicHome, kHomeButton},
};
// clang-format on
constexpr ButtonPair kHomeOnly[] = {{kRemoteHome, kHomeButton}};

// Here y points down.
u32 stick_direction(f32 x, f32 y, Table<be_u32> directions) {
    f32 length = std::sqrt(f64(x * x + y * y));
    if (!(length > kDeadZone)) return 0;
    f32 angle = std::atan2(f64(y), f64(x)) * kHalfTurn;
    f32 sector = (angle / kPi + kFirstSector + kHalfSector) / kSector;
    return directions[u32(to_s32(std::floor(f64(sector)))) & 7];
}

}  // namespace

DeviceKind device_kind(const KPADStatus& status) {
    if (status.error != 0) return kNoRemote;
    if (status.type == kWithNunchuk) return kRemoteAndNunchuk;
    return status.type == kWithClassic ? kRemoteAndClassic : kRemoteOnly;
}

u32 remote_buttons(const KPADStatus& status) {
    switch (device_kind(status)) {
    case kNoRemote: return 0;
    case kRemoteOnly: return map_buttons(kSidewaysButtons, status.held);
    case kRemoteAndNunchuk:
        return map_buttons(kNunchukButtons, status.held) |
               stick_direction(status.nunchuk.stick_x, -status.nunchuk.stick_y, kNunchukDirections);
    case kRemoteAndClassic:
        return map_buttons(kClassicButtons, status.classic.held) | map_buttons(kHomeOnly, status.held) |
               stick_direction(status.classic.left_x, -status.classic.left_y, kClassicDirections);
    }
    return 0;
}

u32 pad_buttons(const PADStatus& status) {
    return map_buttons(kPadButtons, status.buttons) |
           stick_direction(f32(status.stick_x) / kPadStickRange, -f32(status.stick_y) / kPadStickRange, kPadDirections);
}
