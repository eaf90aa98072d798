/*
 * Shows one picture that fades in from black, stays for a while and fades out, then ends itself.
 * construct sets up everything: fades holds the sequence as a child, while actions merely waits
 * for that list to run empty.
 */
#include "guest/scenes/splash_screen.h"

#include "guest/app/video_system.h"
#include "guest/display/draw_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"
#include "guest/platform/sc.h"
#include "guest/play_scene/image_screen.h"

namespace {

constexpr Text kFile{0x802429A8};
// Used both for loading the file and in kPicture, which must name the same slot.
constexpr u32 kSlot = 5;
constexpr ImageRect kPicture{kSlot, 0, 128, 640, 480, 320, 240, 0};

constexpr Constant<f32> kX{0x8039CB20}, kY{0x8039CB24};
constexpr Constant<f32> kWideScreenScale{0x8039CB28}, kUnit{0x8039CB10};
constexpr Constant<f32> kFadeTime{0x8039CB2C}, kShowTime{0x8039CB1C};
constexpr Constant<f32> kSteady{0x8039CB10};

constexpr Rgba kBlack = 0x000000FF, kWhite = 0xFFFFFFFF;

}  // namespace

void SplashScreen::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    video_system->load_texture_file(kSlot, kFile, kGXTlutRGB5A3);
    picture = create<ModelInstanceB>(kPicture, &current_draw_buffer_small);
    picture->set_key(0);
    picture->set_position(kX, kY);
    // Picture and ground both start black, so nothing is seen before the first fade.
    picture->set_colour(kBlack);
    ground = make_screen_cover(1, kBlack);
    // On a wide screen the picture is scaled in x only, with linear filtering.
    if (SCGetAspectRatio()) {
        picture->command.flags |= kLinearFilter;
        picture->set_scale(kWideScreenScale, kUnit);
    }

    fades = create<LockedList>(0);
    fades->append_all(
        {make_fade(kBlack, kWhite), wait(s32(video_system->frames_in(kShowTime))), make_fade(kWhite, kBlack)});
    children.append_all({ground, fades, picture});
    actions.append_all({wait_until_empty(fades), finish_later(this)});
}

// Needs picture and ground to exist already. Both tweens last equally long, so the two keep the
// same colour throughout.
LockedList* SplashScreen::make_fade(Rgba from, Rgba to) {
    s32 frames = s32(video_system->frames_in(kFadeTime));
    return together(
        {make_colour_tween(picture, from, to, frames, kSteady), make_colour_tween(ground, from, to, frames, kSteady)});
}
