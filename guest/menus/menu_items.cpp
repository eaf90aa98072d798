/*
 * Builds the labels, bars and cursor that the menu pages share, all drawing through the same small
 * draw buffer, and gives them common keys and scales. It also words a play's progress, plays the
 * two menu sounds and queues the change from one page to another. The functions hand back new
 * objects, which the caller has to put into a list or delete.
 */
#include "guest/menus/menu_items.h"

#include "guest/display/rect_object.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/framework_object.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_setup.h"

namespace {

constexpr Constant<f32> kScale{0x8039CD98}, kUnit{0x8039CDA0}, kCursorX{0x8039CDEC}, kCursorY{0x8039CDF0};
constexpr s32 kKey = 4, kCursorKey = 3;
constexpr Rgba kBarColour = 0x000000E0;
constexpr s32 kCursorAnimation = 41;

// Returns the pair it was given, so that a call can be used as an argument.
Vec2i* int_pair_set(Vec2i* pair, s32 x, s32 y) {
    *pair = {x, y};
    return pair;
}
// Multiplies unsigned, since signed overflow is undefined in C++; too large a product wraps round
// instead.
Vec2i int_pair_scale(const Vec2i* pair, s32 factor) {
    return {s32(u32(pair->x) * u32(factor)), s32(u32(pair->y) * u32(factor))};
}
Vec2i int_pair_add(const Vec2i* a, const Vec2i* b) { return *a + *b; }

}  // namespace

GUEST_FUNCTION(8008C5F0, int_pair_set)
GUEST_FUNCTION(8008D830, int_pair_scale)
GUEST_FUNCTION(8008DD40, int_pair_add)

GUEST_FUNCTION(8008C1C0, make_label)
TextObject* make_label(const char* text, const Vec2i& place, u8 font) {
    return place_element(create<TextObject>(text, font, &current_draw_buffer_small), place);
}

// Overwrites the element's position, key and scale, and returns it so that creation and placing
// fit in one expression. A different scale or key has to be set afterwards.
TextObject* place_element(TextObject* element, const Vec2i& place) {
    element->set_position(place);
    element->set_key(kKey);
    element->set_scale(kScale);
    return element;
}

DrawObject* make_bar(const Vec2i& corner, const Vec2i& size) {
    auto* bar = create<RectObject>(corner, size, kBarColour, &current_draw_buffer_small);
    bar->set_key(kKey);
    return bar;
}

// The text's layout is half its size, hence the doubling. A text at (100, 50) with extent (40, 8)
// and side margin 32 gets a bar at (68, 46) of size (144, 24), which leaves 32 at each side and 4
// above and below. The text must be at its final place already, because the bar doesn't follow it.
DrawObject* make_frame(TextObject* text, s32 side_margin) {
    Vec2i extent = floored(text->layout()), margin{side_margin, 4};
    return make_bar(floored(text->get_position()) - margin, {2 * (extent.x + margin.x), 2 * (extent.y + margin.y)});
}

ModelInstance* make_menu_cursor() {
    auto* cursor = create<ModelInstance>(0, &current_draw_buffer_small);
    cursor->set_scale(kUnit);
    cursor->set_key(kCursorKey);
    // Loops, so the cursor keeps moving without help from the page.
    cursor->play(kCursorAnimation, kLoop, 0, kUnit);
    return cursor;
}

// The cursor stands 16 to the left of the row's place and 8 below it.
void place_beside(ModelInstance* cursor, const Vec2i& row) { cursor->set_position(row + Vec2i{-16, 8}); }
void place_beside(ModelInstance* cursor, const Vec2& row) { cursor->set_position(row + Vec2{kCursorX, kCursorY}); }

// Stage 0 means that only the loop counts, and it is printed as it is. Otherwise the loop is
// counted from 0 and printed from 1: loop 1, stage 3 gives 2 and 3, while stage 7 is extra stage
// 2.
GameString progress_text(const ProgressFormats& formats, u32 loop, u32 stage) {
    // The finished text, with its terminating zero, has to fit into these 64 bytes.
    char text[64];
    if (stage == 0) game_sprintf(text, formats.loop, loop);
    else if (stage <= kStages) game_sprintf(text, formats.stage, loop + 1, stage);
    else game_sprintf(text, formats.extra_stage, loop + 1, stage - kStages);
    return text;
}

// The actions run one after another, so the elements resume only once the page has finished. A
// page that never calls finish would leave them paused.
void open_page(LockedList& actions, LockedList* elements, TaskNode* page) {
    actions.append_all({pause_later(elements), page, wait(1), resume_later(elements)});
}

GUEST_FUNCTION(8008C1A0, play_move_sound)
void play_move_sound() { sound_interface->play_sound(kSoundMove); }

GUEST_FUNCTION(8008C1B0, play_confirm_sound)
void play_confirm_sound() { sound_interface->play_sound(kSoundConfirm); }

// What the menus' tables hold besides.
GUEST_FUNCTION(8009C4C0, TaskNode::nothing)
GUEST_FUNCTION(8009C570, TaskNode::nothing)
GUEST_FUNCTION(8009C6D0, TaskNode::nothing)
GUEST_FUNCTION(8008DCC0, FrameworkObject::destroy)
GUEST_FUNCTION(8008F7C0, FrameworkObject::destroy)
GUEST_FUNCTION(8009C790, FrameworkObject::destroy)
GUEST_FUNCTION(8009CB20, FrameworkObject::destroy)
GUEST_FUNCTION(8009CDB0, FrameworkObject::destroy)
GUEST_FUNCTION(8009CE30, FrameworkObject::destroy)
GUEST_FUNCTION(8009CEB0, FrameworkObject::destroy)
GUEST_FUNCTION(8009CF30, FrameworkObject::destroy)
GUEST_FUNCTION(8009D2E0, FrameworkObject::destroy)
GUEST_FUNCTION(8009D360, FrameworkObject::destroy)
GUEST_FUNCTION(8009D3E0, FrameworkObject::destroy)
GUEST_FUNCTION(8009D460, FrameworkObject::destroy)
GUEST_FUNCTION(8009D4E0, FrameworkObject::destroy)
GUEST_FUNCTION(8009D560, FrameworkObject::destroy)
GUEST_FUNCTION(8009D5E0, FrameworkObject::destroy)
GUEST_FUNCTION(8009D660, FrameworkObject::destroy)
GUEST_FUNCTION(80099380, TaskNode::destroy)
GUEST_FUNCTION(8009D2A0, TaskNode::destroy)
GUEST_FUNCTION(8009D110, TextObject::destroy)
GUEST_FUNCTION(8009D230, TextObject::destroy)
