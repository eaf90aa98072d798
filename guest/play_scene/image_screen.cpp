/*
 * Builds a timed picture screen from parts that other full screens can use too. construct() only
 * stores what to show; start() loads the texture, adds the picture with alpha 0 and queues the
 * actions that fade it in, hold it, fade it out and finish the screen. The ending decides whether
 * the picture itself fades or a cover turns black.
 */
#include "guest/play_scene/image_screen.h"

#include "guest/app/video_system.h"
#include "guest/display/draw_actions.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"
#include "guest/platform/sc.h"

constexpr Constant<f32> kUnit{0x8039CC68}, kWideScreenScale{0x8039CC78};
constexpr Constant<f32> kMiddleX{0x8039CC7C}, kMiddleY{0x8039CC80};
constexpr Constant<f32> kFadeTime{0x8039CC84}, kShowTime{0x8039CC9C};

constexpr Rgba kClearWhite = 0xFFFFFF00, kWhite = 0xFFFFFFFF, kClear = 0x00000000, kBlack = 0x000000FF;

ModelInstanceB* make_screen_picture(const ImageRect& image, s32 key, Rgba colour) {
    auto* picture = create<ModelInstanceB>(image, &current_draw_buffer_small);
    picture->set_position(kMiddleX, kMiddleY);
    picture->set_key(key);
    // For a wide screen only the horizontal scale changes; the height keeps kUnit.
    picture->set_scale(Vec2{SCGetAspectRatio() ? kWideScreenScale : kUnit, kUnit});
    picture->set_colour(colour);
    return picture;
}

RectObject* make_screen_cover(s32 key, Rgba colour) {
    auto* cover = create<RectObject>(Vec2i{0, 0}, Vec2i{640, 480}, colour, &current_draw_buffer_small);
    cover->set_key(key);
    return cover;
}

LockedList* make_screen_fade(DrawObject* drawable, const Rgba& from, const Rgba& to) {
    // The time is turned into frames by video_system, so the length isn't tied to one frame rate
    // here.
    return make_colour_tween(drawable, from, to, s32(video_system->frames_in(kFadeTime)), kUnit);
}

GUEST_FUNCTION(800852E0, ImageScreen::construct)
void ImageScreen::construct(s32 ending_, u32 slot_, const GameString& file_, const Vec2i& size_) {
    FrameworkObject::construct();
    vtable = kTable;
    ending = ending_;
    slot = slot_;
    file = file_;
    size = size_;
}

GUEST_FUNCTION(80085910, ImageScreen::destroy)
void* ImageScreen::destroy(s32 flag) {
    file.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80085450, ImageScreen::start)
void ImageScreen::start() {
    video_system->load_texture_file(slot, file.c_str(), kGXTlutRGB5A3);
    // The origin is half the size, which puts the picture's centre on the middle of the screen:
    // 640 by 480 gives 320, 240.
    picture = make_screen_picture({slot, 0, 0, size.x, size.y, size.x / 2, size.y / 2, 0}, -2, kClearWhite);
    children.append(picture);

    TaskNode* ending_fade = nullptr;
    if (ending == kScreenFades) {
        // The cover is there from the start but clear, so it hides nothing until its fade runs.
        RectObject* cover = make_screen_cover(-3, kClear);
        children.append(cover);
        ending_fade = make_screen_fade(cover, kClear, kBlack);
    } else if (ending == kPictureFades) {
        ending_fade = make_screen_fade(picture, kWhite, kClearWhite);
    } else {
        // With any other ending no actions are queued: the picture isn't faded in, and nothing
        // here finishes the screen.
        return;
    }
    s32 frames = s32(video_system->frames_in(kShowTime));
    // finish_later() comes last, so the screen ends after the fade and not during it.
    actions.append_all({make_screen_fade(picture, kClearWhite, kWhite), wait(frames), ending_fade, finish_later(this)});
}
