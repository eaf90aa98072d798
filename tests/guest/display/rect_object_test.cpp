/*
 * Draws a RectObject into a buffer of its own and reads the resulting FillRect back. The lambda
 * drawn empties the buffer, ticks the object once and returns a zeroed rectangle if nothing was
 * added.
 */
#include "guest/display/rect_object.h"
#include "guest/display/draw_actions.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

// It is drawn as it has become by actions, not as it was made.
TEST(RectObject, MovesAndFades) {
    auto* buffer = create<DrawCommandBuffer>(0x1000);
    OnGuestStack<DrawTarget> target(buffer);
    auto* curtain = create<RectObject>(Vec2i{10, -20}, Vec2i{640, 480}, Rgba(0x204060FF), target.get());
    auto drawn = [&] {
        buffer->reset();
        curtain->tick();
        return buffer->count ? *reinterpret_cast<FillRect*>(buffer->index[0].record + 1) : FillRect{};
    };
    EXPECT_EQ(drawn().position.y, -20);
    EXPECT_EQ(u32(drawn().colour), 0x204060FF);

    // Ticked once by hand instead of through a list, the tween stands half way: 0x20 becomes 0x10
    // and 0xFF becomes 0x7F.
    make_colour_tween(curtain, Rgba(0x204060FF), Rgba(0x00000000), 2, 1)->tick();
    curtain->set_position(5, 6);
    FillRect later = drawn();
    EXPECT_EQ(u32(later.colour), 0x1020307F);
    EXPECT_EQ(later.position.x, 5);
    EXPECT_EQ(later.size.y, 480);

    curtain->hide();
    drawn();
    // The count is meaningful because drawn has just emptied the buffer.
    EXPECT_EQ(buffer->count, 0);
}
