/*
 * Checks that a ranking row hands its position, colour and key on to its text columns when it
 * updates, and that it makes room for wide progress.
 */
#include "guest/scenes/ranking_row.h"

#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

TEST(RankingRow, ItsTextsFollowItAndWideProgressKeepsClearOfTheScore) {
    current_draw_buffer_small = create<DrawCommandBuffer>(0x2000);
    for (u32 loop : {2u, 1234566u}) {
        auto* row = create<RankingRow>(1u, loop, 5u, 12500u, GameString("ANN"), 0u);
        row->set_position(10, 200);
        row->set_colour(0xFF000080);
        row->set_key(-3);
        row->update();
        // The row stands at x 10. A long loop number moves the second column 16 to the left, from
        // 130 to 114, while the others keep their places.
        const f32 places[] = {50, loop == 2 ? 130.0f : 114.0f, 266, 402, 546};
        for (u32 i = 0; i < RankingRow::kColumns; ++i) {
            EXPECT_EQ(row->columns[i]->get_position().x, places[i]);
            EXPECT_EQ(row->columns[i]->get_position().y, 200);
            EXPECT_EQ(u32(row->columns[i]->get_colour()), 0xFF000080);
            EXPECT_EQ(row->columns[i]->get_key(), -3);
        }
        // A hidden row's update leaves the columns where they were.
        row->hide();
        row->set_position(0, 0);
        row->update();
        EXPECT_EQ(row->columns[0]->get_position().y, 200);
        delete_node(row);
    }
}
