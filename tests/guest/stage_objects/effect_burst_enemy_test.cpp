#include "guest/stage_objects/effect_burst_enemy.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_objects/burst_afterglow.h"
#include "guest/stage_play/texture_request_queue.h"
#include "tests/support/ground.h"

namespace {

class Vents : public GroundTest {
protected:
    void SetUp() override {
        GroundTest::SetUp();
        stage->texture_requests->pause();
    }
    EffectBurstEnemy* add_vent(f32 x, bool red, s32 hangs = 0) {
        PlacementRecord record{.flags = u16(red ? kWithItem : 0)};
        return add<EffectBurstEnemy>(Vec2{x, hangs ? 96.0f : 384.0f}, hangs, &record);
    }
    void destroy(EffectBurstEnemy* vent) {
        vent->hit_points = vent->hit_strength = 1;
        run_frames(1);
    }
    std::size_t squares() {
        std::size_t count = 0;
        for (u32 i = 0; i < draw_buffer_single->count; ++i)
            count += *draw_buffer_single->index[i].record == DrawCommandBuffer::kRect;
        return count;
    }
};

}  // namespace

TEST_F(Vents, TakeTheirCourse) {
    stage->map->speed = 0.5;
    add_vent(300, false);
    destroy(add_vent(500, true, 1));
    EXPECT_EQ(course(400), 4122174197u);
}

TEST_F(Vents, HaveSpoutedForAWhileWhenTheyAppear) {
    add_vent(300, false);
    run_frames(1);
    EXPECT_NEAR(squares(), 32, 12);
    run_frames(1000);
    EXPECT_NEAR(squares(), 150, 40);
}

// The first one that is lost decides, once it is out of sight.
TEST_F(Vents, ChangeHowTheStageLooks) {
    for (u32 i = 0; i < 4; ++i) {
        auto* layer = create<TileLayer>(stage->map, 7u, 0u, u8(255), Vec2{1, 1}, u8(0));
        stage->map->layers.push_back(layer);
    }
    auto *grey = add_vent(60, false), *red = add_vent(20, true);
    run_frames(1);
    destroy(grey);
    destroy(red);
    EXPECT_EQ(stage->score, 1000);
    EXPECT_EQ(stage->event_word, PlayStage::kGreyVentLost);
    EXPECT_EQ(stage->texture_requests->requests.size(), 3);

    stage->map->speed = 10;
    run_frames(10);
    EXPECT_EQ(nodes_of<EffectBurstEnemy>(stage->objects).size(), 1);  // the red one is gone, and nothing happened
    EXPECT_TRUE(nodes_of<BurstAfterglow>(stage->effects).empty());
    run_frames(5);
    EXPECT_EQ(nodes_of<BurstAfterglow>(stage->effects).size(), 1);
    EXPECT_EQ(stage->event_word, PlayStage::kGreyVentLost | PlayStage::kSceneryChanged);
    EXPECT_EQ(stage->map->layers[2]->fade_texture, 12);
    EXPECT_EQ(stage->map->layers[3]->fade_texture, 13);
    run_frames(100);
    EXPECT_TRUE(nodes_of<BurstAfterglow>(stage->effects).empty());
}
