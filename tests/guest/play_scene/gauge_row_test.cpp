/*
 * Checks a row of item slots: how the selection moves, how locks and replacements reach the slots,
 * and which pictures, cursor and caption show the result. A row gets its items first and makes
 * pictures for them in rebuild(). Selections count slots from 1, with 0 for none, while the arrays
 * and the bits of the locks count from 0.
 */
#include "guest/play_scene/gauge_row.h"

#include "guest/data/game_params.h"
#include "guest/display/model_instance_b.h"
#include "guest/display/text_object.h"
#include "guest/saves/save_data.h"

#include <gtest/gtest.h>

#include <initializer_list>

namespace {

// Gives each test fresh draw buffers and a saved gauge place that isn't zero, so that following it
// or not makes a difference.
class GaugeRows : public testing::Test {
protected:
    void SetUp() override {
        draw_buffer_single = create<DrawCommandBuffer>(0x4000);
        current_draw_buffer_small = create<DrawCommandBuffer>(0x4000);
        save_data->gauge_x = 10;
        save_data->gauge_y = -20;
    }

    static GaugeRow* row_of(std::initializer_list<u32> items, u8 compact = 0) {
        auto* row = create<GaugeRow>(compact);
        for (u32 item : items) row->add_item(item);
        row->rebuild();
        return row;
    }

    // Where in the sheet a slot's picture is.
    static Vec2i source(GaugeRow* row, u32 slot) { return floored(row->pictures[slot]->command.source); }
};

void expect_at(const Vec2i& place, s32 x, s32 y) {
    EXPECT_EQ(place.x, x);
    EXPECT_EQ(place.y, y);
}

}  // namespace

TEST_F(GaugeRows, TheSelectionGoesRoundAndMeetsLocks) {
    GaugeRow* row = row_of({kSpeedItem, kMissileItem, kBeamItem});
    EXPECT_EQ(row->selected_item(), 0);
    for (u32 slot : {1, 2, 3}) {
        EXPECT_EQ(row->select_next(), 0);
        EXPECT_EQ(row->selection(), slot);
    }
    EXPECT_EQ(row->selected_item(), kBeamItem);
    // The selection stays on the locked slot, but it yields no item.
    row->lock_item(kBeamItem);
    EXPECT_EQ(row->selected_item(), 0);
    // The 1 tells that the selection went past the last slot, from 3 back to 1.
    EXPECT_EQ(row->select_next(), 1);
    EXPECT_EQ(row->selected_item(), kSpeedItem);
    row->clear_selection();
    EXPECT_EQ(row->selection(), 0);

    row->clear_items();
    row->rebuild();
    // In an empty row the first step already goes past the end, so it returns 1 and the selection
    // still becomes 1.
    EXPECT_EQ(row->select_next(), 1);
    EXPECT_EQ(row->selection(), 1);
    EXPECT_EQ(row->selected_item(), 0);
    delete_node(row);
}

TEST_F(GaugeRows, LocksAndReplacementsReachAllSlotsOfAnItemOrKind) {
    GaugeRow* row = row_of({kSpreadItem, kBeamItem, kSpreadItem + 1, kSpreadItem});
    // Bit 0 stands for the first slot. The kind also covers kSpreadItem + 1, so slots 0, 2 and 3
    // are locked; unlocking by item then frees 0 and 3 and leaves bit 2.
    row->lock_kind(gauge_record_value(kSpreadItem));
    EXPECT_EQ(row->locks, 0b1101);
    row->unlock_item(kSpreadItem);
    EXPECT_EQ(row->locks, 0b0100);
    row->set_item(kSpreadItem, kBeamItem);
    EXPECT_EQ(row->items[0], kBeamItem);
    EXPECT_EQ(row->items[3], kBeamItem);
    row->lock_item(kBeamItem);
    EXPECT_EQ(row->locks, 0b1111);
    row->unlock_kind(gauge_record_value(kBeamItem));
    EXPECT_EQ(row->locks, 0b0100);
    row->clear_mask();
    EXPECT_EQ(row->locks, 0);
    delete_node(row);

    GaugeRow* long_row = create<GaugeRow>(0);
    // The locks cover 32 slots: the 32nd item is locked, and the 33rd stays free although it is
    // the same item.
    for (u32 i = 0; i < 34; ++i) long_row->add_item(kSpeedItem);
    long_row->lock_item(kSpeedItem);
    long_row->select(32);
    EXPECT_EQ(long_row->selected_item(), 0);
    long_row->select(33);  // has no lock
    EXPECT_EQ(long_row->selected_item(), kSpeedItem);
    delete_node(long_row);
}

TEST_F(GaugeRows, SlotsShowTheirItems) {
    for (u8 compact : {0, 1}) {
        GaugeRow* row = row_of({kSpeedItem, kMissileItem, kBeamItem, kSpreadItem}, compact);
        // The wide row is moved by the saved x of 10, from 200 to 210; the compact one stays at
        // 200.
        expect_at(floored(row->pictures[3]->get_position()), compact ? 200 : 210, compact ? 336 : 444);
        row->lock_item(kBeamItem);
        row->select(2);
        // In the sheet x tells the item, or 192 for a locked one, and y is 232, or 240 for the
        // selected slot.
        expect_at(source(row, 0), 0, 232);
        expect_at(source(row, 1), 24, 240);  // its large picture
        expect_at(source(row, 2), 192, 232);
        EXPECT_FALSE(row->cursor->is_hidden());
        EXPECT_EQ(row->cursor->get_position().x, row->pictures[1]->get_position().x);
        EXPECT_TRUE(row->covers[1]->is_hidden());
        EXPECT_FALSE(row->covers[2]->is_hidden());
        EXPECT_TRUE(row->caption->text == "MISSILE");
        // The caption starts 8 further left for each of the seven letters of MISSILE.
        EXPECT_EQ(row->caption->get_position().x, (compact ? 456 : 466) - 7 * 8);

        row->select(3);  // locked
        expect_at(source(row, 2), 192, 240);
        expect_at(floored(row->cursor->command.source), 168, 240);
        EXPECT_EQ(u32(row->cursor->get_colour()), 0xFFFFFFC0);
        EXPECT_TRUE(row->caption->text.empty());
        row->clear_selection();
        EXPECT_TRUE(row->cursor->is_hidden());
        expect_at(source(row, 1), 24, 232);

        row->children.tick();
        // A compact row draws into another buffer than a wide one. Both are reset below, so that
        // the next round counts its own commands.
        EXPECT_GT((compact ? draw_buffer_single : current_draw_buffer_small)->count, 0);
        delete_node(row);
        draw_buffer_single->reset();
        current_draw_buffer_small->reset();
    }
}

TEST_F(GaugeRows, NewPicturesComeOnlyWithNewItems) {
    GaugeRow* row = row_of({kSpeedItem, kMissileItem});
    ModelInstanceB* picture = row->pictures[0];
    row->save_items();
    row->set_item(kSpeedItem, kBeamItem);
    // The items are back before rebuild() compares them, so it finds nothing new and keeps the
    // picture.
    row->restore_items();
    row->rebuild();
    EXPECT_EQ(row->items[0], kSpeedItem);
    EXPECT_EQ(row->pictures[0], picture);

    row->clear_items();
    row->add_item(kBeamItem);
    row->rebuild();
    EXPECT_EQ(row->pictures.size(), 1);
    // The dropped picture is marked as finished and can still be read here.
    EXPECT_EQ(picture->state, kFinished);
    // Without a rebuild() there are two items and one picture, so selecting the second must not
    // reach for its picture.
    row->restore_items();  // a longer row than there are pictures for
    row->select(2);
    EXPECT_EQ(row->selected_item(), kMissileItem);
    delete_node(row);
}
