#include "guest/stage_objects/fixed_target_enemy.h"
#include "tests/support/stage.h"

namespace {

class FixedTargets : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        for (s32 x = 0; x < stage->map->width; ++x)
            for (s32 y : {0, 1, 27 + x / 8 % 2, 28, 29}) stage->map->cells[y * stage->map->width + x] = 1;
    }
};

}  // namespace

TEST_F(FixedTargets, MakeTwoRoundsAndLeave) {
    stage->add_object(create<FixedTargetEnemy>(stage, Vec2{500, 200}, 1));
    EXPECT_EQ(stage->large_objects, 1u);
    EXPECT_EQ(course(1200), 315504129u);
    run_frames(2400);
    EXPECT_EQ(stage->large_objects, 0u);
}
