#include "guest/stage_objects/homing_enemy.h"
#include "guest/object_framework/drop_item.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/ground.h"

#include <string>

namespace {

constexpr u32 kSecondStage = 0, kOtherStages = 1;  // variants

class HomingEnemies : public GroundTest {
protected:
    PlacementRecord record{};

    // What it does frame by frame: hidden, appearing, aiming, flying.
    std::string life(HomingEnemy* enemy, u32 frames) {
        std::string steps;
        while (frames-- > 0) {
            run_frames(1);
            steps += enemy->model->is_hidden() ? '.' : hit_list->count ? 'F' : enemy->phase ? 'a' : 'o';
        }
        return steps;
    }
};

}  // namespace

TEST_F(HomingEnemies, AppearSomeFramesAfterThePlayerIsNear) {
    game_params->appear_animation_speed = 2;  // ten frames' animation takes five
    struct {
        s16 delay, distance;
        const char* steps;
    } cases[] = {
        {0, 200, ".oooooaFFFFF"}, {3, 200, "...oooooaFFF"}, {3, 199, "............"}, {-1, 200, "............"}};
    for (auto& c : cases) {
        record.param_a = c.delay, record.param_b = c.distance;
        auto* enemy = add<HomingEnemy>(Vec2{300, 100}, kOtherStages, &record);
        EXPECT_EQ(life(enemy, 12), c.steps) << c.delay << " " << c.distance;
        stage->objects->clear();
    }
    EXPECT_EQ(life(add<HomingEnemy>(Vec2{300, 100}, kOtherStages, nullptr), 9), "oooooaFFF");
}

TEST_F(HomingEnemies, AimOnceAndGetFasterWithTheRank) {
    for (auto [rank, speed] : {std::pair{0, 3.0f}, {16, 4.0f}, {1000, 6.0f}}) {
        player->position = {100, 200};
        auto* enemy = add<HomingEnemy>(Vec2{300, 200}, kOtherStages, nullptr);
        enemy->rank_level = rank;
        run_frames(30);
        player->position = {100, 400};
        run_frames(15);
        EXPECT_EQ(enemy->velocity.x, -speed);
        EXPECT_EQ(enemy->position.y, 200);
        stage->objects->clear();
    }
}

TEST_F(HomingEnemies, LeaveOrAreShotDown) {
    record.flags = kWithItem;
    record.param_b = 640;
    for (u32 variant : {kSecondStage, kOtherStages}) {
        auto* enemy = add<HomingEnemy>(Vec2{300, 200}, variant, &record);
        run_frames(30);
        enemy->note_hit_strength(1);
        run_frames(1);
        EXPECT_FALSE(is_there<HomingEnemy>());
        EXPECT_EQ(stage->score, 200 * (variant + 1));
        EXPECT_TRUE(is_there<DropItem>());
        stage->objects->clear();
    }
    add<HomingEnemy>(Vec2{300, 200}, kOtherStages, &record);
    run_frames(200);
    EXPECT_FALSE(is_there<HomingEnemy>());
    EXPECT_EQ(stage->score, 400);
}

TEST_F(HomingEnemies, TakeTheirCourse) {
    record.param_a = 20, record.param_b = 300;
    stage->map->speed = 1;
    player->velocity = {0, 1};
    for (s32 i = 0; i < 6; ++i) add<HomingEnemy>(Vec2{f32(300 + 90 * i), f32(120 + 40 * i)}, u32(i % 2), &record);
    EXPECT_EQ(course(300), 856679133u);
}
