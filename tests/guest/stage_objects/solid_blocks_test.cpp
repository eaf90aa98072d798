/*
 * Tests a block that stays unseen until the map has carried it to a given x, then slides in from
 * above and becomes solid ground.
 */
#include "guest/stage_objects/solid_block_object.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

using SolidBlocks = StageTest;

TEST_F(SolidBlocks, SlideIntoTheWay) {
    stage->map->speed = 1;
    auto* block = create<SolidBlockObject>(stage, Vec2{400, 240}, u8(1), u8(1), 300.0f);
    stage->add_object(block, PlayStage::kEarly);
    EXPECT_EQ(stage->halt_request, 1);
    auto is_solid = [&](s32 x, s32 y) { return stage->map->hit_test({x, y}, 1) == kSolidObject; };

    run_frames(100);
    // 100 frames at speed 1 bring it from 400 to 300, and the model appears one frame later.
    EXPECT_EQ(block->position.x, 300);
    EXPECT_FALSE(block->model);
    run_frames(1);
    EXPECT_TRUE(block->model);
    EXPECT_LT(block->position.y, 0);
    run_frames(59);
    EXPECT_EQ(block->position.y, 240);
    // After 160 frames its middle is at 240, and it is solid for 16 to the right, up to 255.
    EXPECT_TRUE(is_solid(240, 240));
    EXPECT_TRUE(is_solid(255, 240));
    EXPECT_FALSE(is_solid(256, 240));
    run_frames(300);
    EXPECT_TRUE(stage->early_objects->empty());
}
