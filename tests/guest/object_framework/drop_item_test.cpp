#include "guest/object_framework/drop_item.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <string>

namespace {

class Items : public StageTest {
protected:
    DropItem* drop(Vec2 place, s32 kind, s32 pickups = 1) {
        auto* item = create<DropItem>(stage, place, kind, pickups);
        stage->add_object(item);
        return item;
    }
    void set_ground(u16 cell) { std::fill_n(stage->map->cells + 0, stage->map->cell_count(), be_u16(cell)); }
};

}  // namespace

TEST_F(Items, EachBonusInARowIsWorthMoreUpToTheSixth) {
    u32 points[] = {0, 100, 200, 400, 800, 1600, 3200, 3200};
    for (s32 chain = 0; chain < 8; ++chain) EXPECT_EQ(pickup_chain_points(chain), points[chain]);
    EXPECT_EQ(pickup_chain_points(1000), 3200u);
    EXPECT_EQ(pickup_chain_points(-1), 3200u);
}

TEST_F(Items, ABonusCanBeCollectedSeveralTimesWithPauses) {
    DropItem* item = drop({300, 100}, DropItem::kChainBonus, 3);
    std::string frames;
    while (frames.size() < 200 && !stage->objects->empty()) {
        s32 before = player->chain_counter;
        if (hit_list->count) item->set_hit(player, 0, {});
        run_frames(1);
        frames += player->chain_counter != before ? '*' : hit_list->count ? 'o' : '.';
    }
    std::string pause(29, '.');
    EXPECT_EQ(frames, "o*" + pause + "o*" + pause + "o*");
    EXPECT_EQ(stage->score, 700u);

    std::string shown;
    for (auto* points : nodes_of<EffectObject>(stage->effects)) shown += std::to_string(points->animation) + " ";
    EXPECT_EQ(shown, "57 ");  // the others are over
}

TEST_F(Items, OnlyThePlayerCollects) {
    DropItem* item = drop({300, 100}, DropItem::kGaugeStep);
    item->set_hit(item, 0, {});
    run_frames(1);
    EXPECT_EQ(item->state, kRunning);
    EXPECT_FALSE(item->hit_partner);
}

TEST_F(Items, ABuriedItemWaitsForAnOpening) {
    set_ground(1);
    DropItem* item = drop({300, 100}, DropItem::kGaugeStep);
    run_frames(3);
    EXPECT_TRUE(item->model->is_hidden());
    EXPECT_EQ(hit_list->count, 0u);

    stage->map->cells[5 * 40 + 18] = 0;  // under its left top
    run_frames(2);
    EXPECT_FALSE(item->model->is_hidden());
    EXPECT_EQ(hit_list->count, 1u);
}

TEST_F(Items, AMissedBonusEndsTheChain) {
    stage->map->speed = 1;
    stage->map->scroll.x = 100;
    struct {
        s32 kind;
        bool buried;
        s32 chain;
    } cases[] = {{DropItem::kExtraLife, false, 4}, {DropItem::kChainBonus, true, 4}, {DropItem::kChainBonus, false, 0}};
    for (auto& c : cases) {
        player->chain_counter = 4;
        set_ground(c.buried);
        DropItem* item = drop({-31, 100}, c.kind);
        run_frames(1);
        EXPECT_EQ(item->state, kRunning);
        run_frames(1);
        EXPECT_TRUE(stage->objects->empty());
        EXPECT_EQ(player->chain_counter, c.chain);
    }
}
