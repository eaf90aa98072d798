#include "guest/scenes/ranking_row.h"

#include "guest/display/text_object.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

namespace {

RankingRow* row_with_progress(const char* progress) {
    auto* row = create<RankingRow>();
    row->vtable = RankingRow::kTable;
    row->texts = make_parallel_list(0);
    const char* texts[] = {"1", progress, "12500", "ANN", "A"};
    for (u32 i = 0; i < RankingRow::kColumns; ++i) {
        row->columns[i] = create<TextObject>(texts[i], kLargeFont);
        row->texts->append(row->columns[i]);
    }
    return row;
}

}  // namespace

TEST(RankingRow, ItsTextsFollowItAndWideProgressKeepsClearOfTheScore) {
    draw_buffer_single = create<DrawCommandBuffer>(0x2000);
    for (const char* progress : {"3-5", "12-5"}) {
        RankingRow* row = row_with_progress(progress);
        row->set_position(10, 200);
        row->set_colour(0xFF000080);
        row->set_key(-3);
        row->update();
        const f32 places[] = {50, std::strlen(progress) < 4 ? 98.0f : 82.0f, 186, 362, 474};
        for (u32 i = 0; i < RankingRow::kColumns; ++i) {
            EXPECT_EQ(row->columns[i]->get_position().x, places[i]);
            EXPECT_EQ(row->columns[i]->get_position().y, 200);
            EXPECT_EQ(u32(row->columns[i]->get_colour()), 0xFF000080);
            EXPECT_EQ(row->columns[i]->get_key(), -3);
        }
        row->hide();
        row->set_position(0, 0);
        row->update();
        EXPECT_EQ(row->columns[0]->get_position().y, 200);
        delete_node(row);
    }
}
