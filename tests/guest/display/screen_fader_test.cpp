/*
 * Follows a ScreenFader by the colour it lays over the screen in each frame. The helper frame does
 * one update and returns the colour of the rectangle, or kNothing if there was none. Fades are
 * either started on the fader itself or prepared as nodes that wait in a separate list, which the
 * tests tick before each update.
 */
#include "guest/display/screen_fader.h"

#include "guest/display/rect_object.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

namespace {

// Also the answer for a frame without a rectangle, since a fully transparent cover isn't drawn.
constexpr u32 kBlack = 0x000000FF, kNothing = 0xFFFFFF00;

class Fades : public testing::Test {
protected:
    // Made along with the fixture, so the buffer exists when SetUp hands it to the global.
    DrawCommandBuffer* buffer = create<DrawCommandBuffer>(0x1000);
    ScreenFader* fader = create<ScreenFader>();

    void SetUp() override { current_draw_buffer_small = buffer; }

    // The colour that a frame covers the screen with.
    u32 frame() {
        buffer->reset();
        fader->update();
        if (buffer->count == 0) return kNothing;
        auto& rect = *reinterpret_cast<FillRect*>(buffer->index[0].record + 1);
        EXPECT_EQ(rect.size.x, 640);
        EXPECT_EQ(rect.size.y, 480);
        EXPECT_EQ(buffer->index[0].key, -50);
        return rect.colour;
    }
    std::vector<u32> frames(int count) {
        std::vector<u32> colours;
        while (count-- > 0) colours.push_back(frame());
        return colours;
    }
};

}  // namespace

TEST_F(Fades, OutAndInAgain) {
    EXPECT_EQ(frame(), kNothing);
    fader->fade_out(4);
    // The alpha grows by quarters of 255, cut off: 63.75 becomes 63. After the last step the
    // screen stays black although no fade is left.
    EXPECT_EQ(frames(5), (std::vector<u32>{63, 127, 191, kBlack, kBlack}));
    EXPECT_TRUE(fader->fades->empty());
    fader->fade_in(4);
    EXPECT_EQ(frames(2), (std::vector<u32>{191, 127}));
    fader->fade_out(2);  // goes on from there
    // Half way from 127 to 255 is 191; a fade that began at clear would show 127 here.
    EXPECT_EQ(frames(2), (std::vector<u32>{191, kBlack}));
}

TEST_F(Fades, AtOnce) {
    fader->fade_in(100);
    fader->fade_out(0);
    EXPECT_EQ(frames(2), (std::vector<u32>{kBlack, kBlack}));
    fader->fade_in(0);
    EXPECT_EQ(frame(), kNothing);
    fader->fade_to(0x11223344, 0x556677FF, 0);
    EXPECT_EQ(frame(), 0x556677FFu);
    fader->fade_to(0x000000FF, 0x80000000, 2);  // from the given colour, whatever there was
    // After one of two frames 0x80 has been reached by half, 0x40, while alpha fell from 0xFF to
    // 0x7F. At the end alpha is 0, so nothing is drawn.
    EXPECT_EQ(frames(2), (std::vector<u32>{0x4000007F, kNothing}));
}

TEST_F(Fades, PreparedFadesWaitForTheirList) {
    auto* actions = create<LockedList>(0);
    // Making the nodes doesn't start them: the frame that follows still shows nothing until the
    // list is ticked.
    actions->append(fader->make_fade_from_clear(2));
    actions->append(fader->make_fade_from_black(2));
    EXPECT_EQ(frame(), kNothing);
    std::vector<u32> colours;
    for (int i = 0; i < 3; ++i) {
        actions->tick();
        colours.push_back(frame());
    }
    // The second begins in the frame in which the first ends.
    EXPECT_EQ(colours, (std::vector<u32>{127, 127, kNothing}));

    fader->fade_out(2);
    TaskNode* wait = fader->make_wait_node();
    actions->append(wait);
    // The wait is ticked before the fader updates, so both of these ticks still find the fade
    // unfinished, and only the third lets the node go.
    for (int i = 0; i < 2; ++i) {
        actions->tick();
        EXPECT_FALSE(actions->empty());
        frame();
    }
    actions->tick();
    EXPECT_TRUE(actions->empty());
}
