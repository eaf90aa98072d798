/*
 * Fades the screen by changing the colour of one rectangle that covers it. The fade functions put
 * a colour tween into the fader's own list, and update() runs that list and then the cover. The
 * make functions only build tweens on the same cover, for the caller to put into a list.
 */
#include "guest/display/screen_fader.h"

#include "guest/display/draw_actions.h"
#include "guest/display/rect_object.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"

constexpr Constant<f32> kSteady{0x8039CC68};
// The lowest byte is the alpha: both are black, the first fully transparent, the second opaque.
constexpr Rgba kClear = 0x00000000, kBlack = 0x000000FF;
constexpr Vec2i kScreenSize{640, 480};
constexpr s32 kKey = -50;  // in front of everything else

void ScreenFader::construct() {
    TaskNode::construct(kTable);
    cover = create<RectObject>(Vec2i{0, 0}, kScreenSize, kClear, &current_draw_buffer_small);
    cover->set_key(kKey);
    fades = make_parallel_list(0);
}

GUEST_FUNCTION(80083890, ScreenFader::destroy)
void* ScreenFader::destroy(s32 flag) {
    // The fader owns both nodes and deletes them before its own base is destroyed.
    delete_node(cover);
    delete_node(fades);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(80083B50, ScreenFader::update)
void ScreenFader::update() {
    // The fades go first, so the cover is drawn with this frame's colour. A cover with alpha 0
    // isn't ticked at all.
    fades->tick();
    if (cover->get_colour().alpha != 0) cover->tick();
}

GUEST_FUNCTION(80083930, ScreenFader::fade_out)
void ScreenFader::fade_out(s32 frames) { fade_to(cover->get_colour(), kBlack, frames); }

GUEST_FUNCTION(800839E0, ScreenFader::fade_in)
void ScreenFader::fade_in(s32 frames) {
    fades->clear();
    fades->append(make_fade(cover->get_colour(), kClear, frames));
}

GUEST_FUNCTION(80083BE0, ScreenFader::fade_to)
void ScreenFader::fade_to(const Rgba& from, const Rgba& to, s32 frames) {
    fades->clear();
    // Here the start colour is unused, and the list stays empty, which is what make_wait_node()
    // waits for.
    if (frames == 0) cover->set_colour(to);
    else fades->append(make_fade(from, to, frames));
}

GUEST_FUNCTION(80083A70, ScreenFader::make_fade)
LockedList* ScreenFader::make_fade(const Rgba& from, const Rgba& to, s32 frames) {
    return make_colour_tween(cover, from, to, frames, kSteady);
}

GUEST_FUNCTION(80083AB0, ScreenFader::make_fade_from_clear)
LockedList* ScreenFader::make_fade_from_clear(s32 frames) { return make_fade(kClear, kBlack, frames); }

GUEST_FUNCTION(80083B00, ScreenFader::make_fade_from_black)
LockedList* ScreenFader::make_fade_from_black(s32 frames) { return make_fade(kBlack, kClear, frames); }

GUEST_FUNCTION(80083A60, ScreenFader::make_wait_node)
TaskNode* ScreenFader::make_wait_node() { return wait_until_empty(fades); }
