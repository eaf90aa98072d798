/*
 * Keeps a column of text rows that draw into a command buffer of their own, which draw_frame
 * renders into a texture each frame. scroll_to starts a tween on the pixel offset, draw_frame
 * advances it and places the rows by it, and the arrows follow the row number rather than the
 * pixels. The arrows are ordinary labels outside that buffer, so they don't scroll.
 */
#include "guest/menus/buffered_text_list.h"

#include "guest/app/render_passes.h"
#include "guest/app/video_system.h"
#include "guest/display/interpolation.h"
#include "guest/menus/menu_items.h"

namespace {

constexpr Constant<f32> kAtFirst{0x8039CD9C}, kRowHeight{0x8039CDF4}, kScrollExponent{0x8039CDF8};
constexpr Text kUpArrow{0x80399054}, kDownArrow{0x80399050};
constexpr s32 kScrollFrames = 8;

// Only what can be seen in the window is drawn.
constexpr s32 kLeft = 168, kTop = 128, kRowDistance = 24;
// Limits for a row's y after scrolling. Unscrolled, row 11 stands at 128 + 24 * 11 = 392 and is
// drawn, while row 12 at 416 is skipped.
constexpr s32 kHighest = 64, kLowest = 415;

void show_if(TextObject* arrow, bool shown) {
    if (shown) arrow->show();
    else arrow->hide();
    arrow->tick();
}

}  // namespace

void BufferedTextList::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    buffer = create<DrawCommandBuffer>(0x10000u);
    scrolling = make_parallel_list(0);
    shift_x = kAtFirst;
    scroll = kAtFirst;
    first_row = 0;
    row_count = 0;
    up_arrow = make_label(kUpArrow, {456, 128}, kSmallFont);
    down_arrow = make_label(kDownArrow, {456, 344}, kSmallFont);
}

GUEST_FUNCTION(8009C070, BufferedTextList::destroy)
void* BufferedTextList::destroy(s32 flag) {
    // The rows, arrows, buffer and tween list were never put among the children, so they are
    // deleted here one by one. The rows must go before the vector that holds their pointers.
    buffer->destroy(1);
    delete_node(scrolling);
    for (TextObject* row : rows) delete_node(row);
    delete_node(up_arrow);
    delete_node(down_arrow);
    rows.destroy(-1);
    return FrameworkObject::destroy(flag);
}

// Each row starts at the same place, since draw_frame sets the real one from its index before it
// draws.
void BufferedTextList::add_row(const char* text) {
    rows.push_back(place_element(create<TextObject>(text, kSmallFont, &buffer), {kLeft, kTop}));
    row_count = s32(rows.size());
}

void BufferedTextList::scroll_to(s32 row) {
    first_row = row;
    // A tween still under way is dropped first: in a parallel list both would write scroll in the
    // same frame.
    scrolling->clear();
    scrolling->append(make_tween(&scroll, f32(row) * kRowHeight, kScrollFrames, kScrollExponent));
}

GUEST_FUNCTION(8009BE40, BufferedTextList::draw_frame)
void BufferedTextList::draw_frame() {
    // The tween runs first so that the rows use this frame's offset. The buffer is emptied before
    // the rows add their commands and rendered after them.
    scrolling->tick();
    buffer->reset();
    Vec2i shift = floored({shift_x, scroll});
    for (u32 i : times(rows.size())) {
        Vec2i place = Vec2i{kLeft, kTop + kRowDistance * s32(i)} - shift;
        if (place.y < kHighest || place.y > kLowest) continue;
        rows[i]->set_position(place);
        rows[i]->tick();
    }
    update_arrows();
    render_pass_with_copy(video_system, buffer, &video_system->texture_slots[kLayerSlotA]);
}

void BufferedTextList::update_arrows() {
    show_if(up_arrow, first_row > 0);
    // With 12 rows the arrow shows for first rows 0 and 1 and goes at 2. With fewer than 10 the
    // signed difference is negative and it stays hidden.
    show_if(down_arrow, first_row < row_count - kShownRows);
}
