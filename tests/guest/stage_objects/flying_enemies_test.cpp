#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/phased_shooter_enemy.h"
#include "guest/stage_objects/seeker_enemy.h"
#include "guest/stage_objects/sine_homing_enemy.h"
#include "guest/stage_objects/spawned_enemy_a.h"
#include "guest/stage_objects/spawned_enemy_b.h"
#include "guest/stage_objects/spawned_enemy_c.h"
#include "guest/stage_objects/wave_shooter_enemy.h"
#include "tests/support/stage.h"

namespace {

class FlyingEnemies : public StageTest {
protected:
    PlacementRecord* record = nullptr;

    void SetUp() override {
        StageTest::SetUp();
        stage->loop = 1;
        stage->map->speed = 1;
        record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
    }
    template<class Enemy, class... A> Enemy* add(A&&... arguments) {
        auto* enemy = create<Enemy>(stage, std::forward<A>(arguments)...);
        stage->add_object(enemy);
        return enemy;
    }
};

}  // namespace

TEST_F(FlyingEnemies, WaveShootersTakeTheirCourse) {
    record->param_a = 90;
    add<WaveShooterEnemy>(Vec2{640, 200}, record);
    EXPECT_EQ(course(400), 2056493057u);
}

TEST_F(FlyingEnemies, AWaveMovesAlongWithWhoeverMovesItsEnemy) {
    auto* enemy = add<WaveShooterEnemy>(Vec2{640, 200}, record);
    run_frames(10);
    Vec2 middle = enemy->wave_middle;
    enemy->position.y += 480;
    run_frames(1);
    EXPECT_EQ(enemy->wave_middle.y, middle.y + 480);
}

TEST_F(FlyingEnemies, SeekersDashFiveTimesAndLeave) {
    auto* enemy = add<SeekerEnemy>(Vec2{640, 100}, record);
    EXPECT_EQ(course(600), 335129525u);
    EXPECT_LT(enemy->dashes_left, 5);
    run_frames(3000);
    EXPECT_TRUE(nodes_of<SeekerEnemy>(stage->objects).empty());
}

TEST_F(FlyingEnemies, HomingOnesFollowThePlayerUntilTheyAreTired) {
    player->position = {320, 240};
    auto* enemy = add<SineHomingEnemy>(Vec2{640, 100}, record);
    EXPECT_EQ(course(300), 604737669u);
    ASSERT_FALSE(nodes_of<SineHomingEnemy>(stage->objects).empty());
    EXPECT_LT(length(enemy->position - player->position), 240);
    run_frames(1000);
    EXPECT_TRUE(nodes_of<SineHomingEnemy>(stage->objects).empty());
}

TEST_F(FlyingEnemies, PhasedShootersStopFireAndLeave) {
    record->flags = 0x100;
    for (s32 departure : {0, 1}) {
        record->param_a = departure;
        add<PhasedShooterEnemy>(Vec2{640, f32(100 + 200 * departure)}, record);
    }
    EXPECT_EQ(course(400), 4018863164u);
    EXPECT_FALSE(nodes_of<EnemyBullet>(stage->objects).empty());
    run_frames(1000);
    EXPECT_TRUE(nodes_of<PhasedShooterEnemy>(stage->objects).empty());
}

TEST_F(FlyingEnemies, SpawnedOnesTakeTheirCourses) {
    for (s32 look : {0, 1}) add<SpawnedEnemyA>(Vec2{400, f32(100 + 300 * look)}, look, f32(1 - look));
    EXPECT_EQ(course(200), 3862489396u);
    stage->objects->clear();
    for (u32 i : {0, 1, 2}) add<SpawnedEnemyB>(Vec2{400, 240}, Vec2{0.6f, -0.8f}, i, 3u);
    EXPECT_EQ(course(300), 3307735396u);
    stage->objects->clear();
    for (f32 heading : {0, 180, 200}) add<SpawnedEnemyC>(Vec2{400, 240}, heading);
    EXPECT_EQ(course(300), 1723235145u);
}

// Its height would be none, so it flies on for ever straight; in the game only the last of a group can be alone.
TEST_F(FlyingEnemies, ASpawnedOneAloneFliesOff) {
    add<SpawnedEnemyB>(Vec2{400, 240}, Vec2{0, -1}, 0u, 1u);
    run_frames(400);
    EXPECT_TRUE(nodes_of<SpawnedEnemyB>(stage->objects).empty());
}

TEST_F(FlyingEnemies, TheRedOnesCarryItems) {
    record->flags = 0x100;
    add<WaveShooterEnemy>(Vec2{400, 200}, record);
    add<SeekerEnemy>(Vec2{400, 100}, record);
    add<PhasedShooterEnemy>(Vec2{400, 300}, record);
    add<SineHomingEnemy>(Vec2{400, 400}, record);
    run_frames(3);
    for (TaskNode* node : nodes(*stage->objects)) static_cast<SimpleObject*>(node)->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 1000u);
    EXPECT_EQ(nodes_of<DropItem>(stage->objects).size(), 4u);
}
