/*
 * Loads three tall pictures and moves them as one column: place belongs to the first, and the
 * others are laid out from it at each step. At first a tween in movements changes place; a press
 * clears the tween and leaves place to the held buttons from then on. Confirm, cancel or start
 * then queues a fade of all three and, after it, the end of the object.
 */
#include "guest/menus/picture_scroller.h"

#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/display/draw_actions.h"
#include "guest/display/interpolation.h"
#include "guest/display/model_instance_b.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"

#include <algorithm>

namespace {

constexpr Table<Ptr<const char>> kFiles{0x80244940};
constexpr Constant<f32> kX{0x8039CD9C}, kFirstY{0x8039CE0C}, kLowestY{0x8039CE10}, kHighestY{0x8039CE20};
constexpr Constant<f32> kLeft{0x8039CE14}, kDistance{0x8039CE18}, kStep{0x8039CE1C};
constexpr Constant<f32> kUnit{0x8039CDA0};

constexpr s32 kPassingFrames = 1244;
constexpr s32 kKey = 5;
constexpr Rgba kClearWhite = 0xFFFFFF00;

}  // namespace

GUEST_FUNCTION(80098640, PictureScroller::construct)
void PictureScroller::construct(RemoteChannel* controls_, u32 first_slot) {
    FrameworkObject::construct();
    vtable = kTable;
    phase = kPassing;
    place = {kX, kFirstY};
    controls = controls_;
    movements = make_parallel_list(0);
    children.append(movements);
    // Picture, file and slot go together: with a first_slot of 4 the files go into slots 4, 5 and
    // 6.
    for (u32 i : times(3u)) {
        pictures[i] =
            create<ModelInstanceB>(ImageRect{first_slot + i, 0, 0, 512, 1024, 0, 0, 0}, &current_draw_buffer_small);
        pictures[i]->set_scale(kUnit);
        pictures[i]->set_key(kKey);
        children.append(pictures[i]);
        video_system->load_texture_file(first_slot + i, kFiles[i], kGXTlutIA8);
    }
    // Moves place, not the pictures, so they follow only because update lays them out again. The
    // end of the tween does not change the phase; that still takes a press.
    movements->append(make_tween(&place, Vec2{kX, kLowestY}, kPassingFrames, kUnit));
    place_pictures();
    actions.append(wait(1));
}

GUEST_FUNCTION(80098A20, PictureScroller::update)
void PictureScroller::update() {
    if (phase == kPassing) {
        // This press only takes over. If its button is still held at the next step, it scrolls or
        // leaves then.
        if (controls->pressed()) {
            movements->clear();
            phase = kHeld;
        }
    } else {
        // The masked buttons are compared as a whole, so two of them held together match no case
        // and nothing moves.
        switch (controls->held & (kUpButton | kDownButton | kStartButton | kCancelButton | kConfirmButton)) {
        case kUpButton:
            if (place.y > kLowestY) place.y = std::max(place.y - kStep, f32(kLowestY));
            break;
        case kDownButton:  // who takes over early finds them lower than that, and there they stay
            if (place.y < kHighestY) place.y = std::min(place.y + kStep, f32(kHighestY));
            break;
        case kStartButton:
        case kCancelButton:
        case kConfirmButton: return leave();
        }
    }
    place_pictures();
}

void PictureScroller::place_pictures() {
    for (u32 i : times(3u)) pictures[i]->set_position(place + Vec2{kLeft, f32(i) * kDistance});
}

void PictureScroller::leave() {
    // The takeover emptied movements, so waiting until it is empty means waiting for these three
    // fades.
    for (ModelInstanceB* picture : pictures)
        movements->append(
            make_colour_tween(picture, picture->get_colour(), kClearWhite, game_params->fade_frames, kUnit));
    actions.append_all({wait_until_empty(movements), finish_later(this)});
}
