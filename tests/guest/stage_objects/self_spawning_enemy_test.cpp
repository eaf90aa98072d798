/*
 * Tests an enemy that waits for the player, then comes and splits into copies of itself. The
 * placement record says how often it may split, and the tests count the enemies in the stage's
 * object list.
 */
#include "guest/stage_objects/self_spawning_enemy.h"
#include "guest/stage_maps/resource_file.h"
#include "tests/support/stage.h"

namespace {

class SelfSpawningEnemies : public StageTest {
protected:
    SelfSpawningEnemy* add(s16 splits, f32 x = 300) {
        // Taken from the game's heap, so that the record is still there after this call, while the
        // enemy lives.
        auto* record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        record->param_a = splits;
        auto* enemy = create<SelfSpawningEnemy>(stage, Vec2{x, 240}, record);
        stage->add_object(enemy);
        return enemy;
    }
    std::size_t count() { return nodes_of<SelfSpawningEnemy>(stage->objects).size(); }
};

}  // namespace

TEST_F(SelfSpawningEnemies, TakeTheirCourse) {
    add(3);
    EXPECT_EQ(course(2000), 1421325007u);
}

TEST_F(SelfSpawningEnemies, WaitForThePlayer) {
    auto* enemy = add(0, 560);
    run_frames(100);
    EXPECT_EQ(enemy->position.x, 560);
    // The enemy at 560 has not moved for 100 frames. Only the player's new place sets it going.
    player->position.x = 300;
    run_frames(100);
    EXPECT_LT(enemy->position.x, 540);
}

TEST_F(SelfSpawningEnemies, SplitAsOftenAsTheyMay) {
    struct Case {
        s16 splits;
        std::size_t most;
    };
    // Two splits double one enemy twice, 1 to 2 to 4. Zero and negative numbers leave it single.
    for (Case c : {Case{2, 4}, {0, 1}, {-1, 1}}) {
        stage->objects->clear();
        add(c.splits);
        std::size_t most = 0;
        for (u32 frame = 0; frame < 8000; ++frame) {
            run_frames(1);
            // Put back in each frame, so that none leaves the field and lowers the count before
            // the others have split.
            for (auto* enemy : nodes_of<SelfSpawningEnemy>(stage->objects)) enemy->position = {300, 240};  // they stay
            most = std::max(most, count());
        }
        EXPECT_EQ(most, c.most) << c.splits;
    }
}

TEST_F(SelfSpawningEnemies, EndWithTheStage) {
    add(1);
    add(1);
    run_frames(100);
    // The end of the stage removes them all in the next frame, and still gives points for them.
    stage->ending = 1;
    run_frames(1);
    EXPECT_EQ(count(), 0);
    EXPECT_EQ(stage->score, 400);
}
