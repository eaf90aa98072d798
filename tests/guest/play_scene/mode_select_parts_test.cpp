/*
 * Checks three parts of a menu by ticking them and looking at their state or at the commands they
 * draw: a list that scrolls and fades, an arrow with a pulsing glow, and a backdrop of drifting
 * tiles. Commands gather in a shared buffer until it is reset, so the counts and indexes below
 * depend on the ticks before them.
 */
#include "guest/app/video_system.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/choice_list.h"
#include "guest/play_scene/scrolling_backdrop.h"
#include "guest/play_scene/select_arrow.h"

#include <gtest/gtest.h>

#include <set>

namespace {

class ModeSelectParts : public testing::Test {
protected:
    void SetUp() override {
        video_system = static_cast<VideoSystem*>(game_new(sizeof(VideoSystem)));  // draws nothing
        current_draw_buffer_large = create<DrawCommandBuffer>(0x20000);
    }

    static DrawCommand& command(u32 i) {
        // The index points to a record's header, and the command begins right behind it.
        return *reinterpret_cast<DrawCommand*>(current_draw_buffer_large->index[i].record + 1);
    }
};

}  // namespace

TEST_F(ModeSelectParts, RowsFadeAndScrollFromWhereTheyAre) {
    auto* list = create<ChoiceList>();
    list->tick();
    EXPECT_EQ(list->rows[0]->get_position().y, 136);
    EXPECT_EQ(list->rows[4]->command.source.y, 4 * 32);
    EXPECT_EQ(u32(list->rows[0]->get_colour()), 0xFFFFFFFF);
    EXPECT_FALSE(list->rows[1]->is_hidden());
    EXPECT_LT(list->rows[1]->get_colour().alpha, 128);
    EXPECT_TRUE(list->rows[2]->is_hidden());
    // Hidden rows draw nothing, so just the first two count.
    EXPECT_EQ(list->buffer->count, 2);

    list->scroll_to(1);
    for (u32 i = 0; i < 4; ++i) list->tick();
    f32 on_the_way = list->rows[1]->get_position().y;
    // Rows are 64 apart, so row 1 moves from 200 to 136 and is between them after four ticks.
    EXPECT_LT(on_the_way, 200);
    EXPECT_GT(on_the_way, 136);
    list->scroll_to(2);
    list->tick();
    // A new goal in the middle of a move goes on from the place reached; starting again from 200
    // would put the row back below it.
    EXPECT_LT(list->rows[1]->get_position().y, on_the_way);
    for (u32 i = 0; i < 12; ++i) list->tick();
    EXPECT_EQ(list->rows[2]->get_position().y, 136);
    EXPECT_EQ(list->rows[0]->get_position().y, 136 - 2 * 64);
    EXPECT_TRUE(list->moves->empty());
    delete_node(list);
}

TEST_F(ModeSelectParts, AnArrowGlowsOnWhileItIsHidden) {
    auto* arrow = create<SelectArrow>();
    arrow->set_position(320, 100);
    arrow->set_colour(0x112233FF);
    arrow->tick();
    ASSERT_EQ(current_draw_buffer_large->count, 2);
    // The glow is drawn before the arrow, with an alpha of 0xBF, or 191, at the start of its wave.
    EXPECT_EQ(u32(command(0).colour), 0x112233BF);  // the glow, half lit
    EXPECT_EQ(u32(command(1).colour), 0x112233FF);
    arrow->hide();
    // Ten hidden ticks add no commands, but at 8 degrees each they bring the wave close to its top
    // at 90. The next glow, command 2, is therefore fully lit.
    for (u32 degrees = 8; degrees < 88; degrees += 8) arrow->tick();
    EXPECT_EQ(current_draw_buffer_large->count, 2);
    arrow->show();
    arrow->tick();
    EXPECT_EQ(command(2).colour.alpha, 255);
    delete_node(arrow);
}

TEST_F(ModeSelectParts, TheBackdropCoversTheScreenWhereverItDrifts) {
    auto* backdrop = create<ScrollingBackdrop>();
    for (u32 frame = 0; frame < 150; ++frame) {
        // Leaves only this frame's tiles to be looked at.
        current_draw_buffer_large->reset();
        backdrop->tick();
        std::set<std::pair<s32, s32>> places[2];
        for (u32 i = 0; i < current_draw_buffer_large->count; ++i)
            places[command(i).source.x == 0 ? 0 : 1].insert({s32(command(i).position.x), s32(command(i).position.y)});
        // The set is sorted by x and then y, so its first and last places are opposite corners of
        // the grid. A full grid from (-10, -10) to (630, 438) has 11 columns and 8 rows, so 88
        // places; a gap would make the set smaller.
        for (auto& tiles : places) {
            auto [left, top] = *tiles.begin();
            auto [right, bottom] = *tiles.rbegin();
            ASSERT_TRUE(left <= 0 && top <= 0 && right + 64 >= 640 && bottom + 64 >= 480) << frame;
            ASSERT_EQ(tiles.size(), std::size_t((right - left) / 64 + 1) * std::size_t((bottom - top) / 64 + 1));
        }
    }
    delete_node(backdrop);
}
