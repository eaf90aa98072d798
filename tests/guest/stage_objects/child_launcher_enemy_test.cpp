#include "guest/stage_objects/child_launcher_enemy.h"
#include "tests/support/stage.h"

namespace {

class ChildLaunchers : public StageTest {};

}  // namespace

TEST_F(ChildLaunchers, BobAndLaunchOneChildAfterTheOther) {
    stage->add_object(create<ChildLauncherEnemy>(stage, Vec2{560, 200}, 0, 0));
    stage->add_object(create<ChildLauncherEnemy>(stage, Vec2{700, 100}, 1, 30));
    EXPECT_EQ(course(300), 2899350347u);
    EXPECT_GT(nodes_of<LauncherChild>(stage->objects).size(), 2u);
}

TEST_F(ChildLaunchers, TakeSeveralHitsAndGlideAway) {
    auto* enemy = create<ChildLauncherEnemy>(stage, Vec2{400, 200}, 0, 0);
    stage->add_object(enemy);
    run_frames(2);
    for (u32 score : {0, 0, 500}) {
        enemy->hit_strength = 1;
        run_frames(8);
        EXPECT_EQ(stage->score, score);
    }
    run_frames(36);
    EXPECT_EQ(nodes_of<ChildLauncherEnemy>(stage->objects).size(), 1u);
    run_frames(2);
    EXPECT_TRUE(nodes_of<ChildLauncherEnemy>(stage->objects).empty());
}
