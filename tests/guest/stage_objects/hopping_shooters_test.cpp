#include "guest/object_framework/drop_item.h"
#include "guest/stage_objects/terrain_aimed_shooter.h"
#include "guest/stage_objects/terrain_random_shooter.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/ground.h"

#include <string>

namespace {

constexpr u8 kOnGround = 0, kOnCeiling = 1;

class HoppingShooters : public GroundTest {
protected:
    PlacementRecord record{};

    static constexpr s32 kHopping = TerrainAimedShooter::kHopping, kStopped = TerrainAimedShooter::kStopped;

    // How it bounces until it has stopped so many times.
    std::string hops(TerrainAimedShooter* enemy, u32 stops) {
        std::string course;
        while (stops > 0) {
            f32 speed = enemy->velocity.y;
            s32 phase = enemy->phase;
            run_frames(1);
            if (enemy->phase == kStopped && phase != kStopped) course += '!', --stops;
            else if ((speed > 0) != (enemy->velocity.y > 0) && std::abs(enemy->velocity.y) > 3) course += 'v';
        }
        return course;
    }
};

}  // namespace

TEST_F(HoppingShooters, WaitForTheField) {
    stage->map->speed = 1;
    record.flags = kFromLeft;
    auto* from_left = add<TerrainAimedShooter>(Vec2{30, 350}, kOnGround, &record);
    auto* from_right = add<TerrainRandomShooter>(Vec2{660, 350}, kOnGround, nullptr);
    run_frames(14);
    EXPECT_EQ(hit_list->count, 0);
    EXPECT_EQ(from_left->position.x, 16);
    EXPECT_TRUE(from_left->model->is_hidden());
    run_frames(2);
    EXPECT_EQ(hit_list->count, 2);
    EXPECT_FALSE(from_left->model->is_hidden());
    run_frames(7);
    EXPECT_EQ(hit_list->count, 4);
    EXPECT_GT(from_left->velocity.x, 0);
    EXPECT_LT(from_right->velocity.x, 0);
}

TEST_F(HoppingShooters, AimedOnesStopAfterTwoHopsThenAfterEveryThird) {
    for (u8 side : {kOnGround, kOnCeiling}) {
        auto* enemy = add<TerrainAimedShooter>(Vec2{600, f32(side ? 130 : 350)}, side, &record);
        EXPECT_EQ(hops(enemy, 3), "vv!vvv!vvv!") << s32(side);
        stage->objects->clear();
    }
}

TEST_F(HoppingShooters, AimedOnesFireAFanAtThePlayer) {
    player->position = {100, 300};
    for (auto [rank, bullets] : {std::pair{0, 3}, {7, 6}}) {
        auto* enemy = add<TerrainAimedShooter>(Vec2{400, 350}, kOnGround, &record);
        enemy->rank_level = rank;
        draws();
        auto angles = next_shots();
        EXPECT_EQ(draws(), 1);
        ASSERT_EQ(s32(angles.size()), bullets);
        f32 middle = f32(angles.front() + angles.back()) / 2, aim = wrap_angle(enemy->angle_to(player));
        EXPECT_NEAR(middle, aim - 7.5f, 8);
        EXPECT_NEAR(angles[1] - angles[0], 15, 3);
        stage->objects->clear();
    }
}

TEST_F(HoppingShooters, TurnRoundAtWalls) {
    for (s32 row = 6; row < 24; ++row) set_cells(20, row, 1);
    auto* enemy = add<TerrainAimedShooter>(Vec2{400, 350}, kOnGround, &record);
    f32 leftmost = 400;
    for (int frame = 0; frame < 60; ++frame) {
        run_frames(1);
        leftmost = std::min<f32>(leftmost, enemy->position.x);
    }
    EXPECT_GT(enemy->velocity.x, 0);
    EXPECT_NEAR(leftmost, 352, 10);  // the wall ends at 336
}

// How high they hop, and whether they stop then; after three hops also which way.
TEST_F(HoppingShooters, RandomOnesLeaveTheirHopsToChance) {
    auto* enemy = add<TerrainRandomShooter>(Vec2{600, 350}, kOnGround, &record);
    for (int landings = 0; landings < 20;) {
        bool hopping = enemy->phase == kHopping;
        f32 before = enemy->velocity.y;
        enemy->position.x = 300;
        draws();
        run_frames(1);
        u32 drawn = draws();
        if (!hopping || before < 0 || enemy->velocity.y > 0) continue;
        EXPECT_EQ(drawn, ++landings <= 3 ? 2 : 3);
    }
}

TEST_F(HoppingShooters, RandomOnesSweepOverAHalfCircle) {
    for (auto [rank, shots] : {std::pair{0, 4}, {24, 16}, {32, 16}}) {
        auto* enemy = add<TerrainRandomShooter>(Vec2{400, 350}, kOnGround, &record);
        enemy->rank_level = rank;
        std::vector<s32> angles;
        while (s32(angles.size()) < shots) angles.push_back(next_shots().at(0));
        EXPECT_TRUE(next_shots(20).empty()) << rank;
        s32 turned_by = (angles.back() - angles.front() + 720) % 360;
        EXPECT_NEAR(std::min(turned_by, 360 - turned_by), 180 - 180 / shots, 6) << rank;
        stage->objects->clear();
    }
}

TEST_F(HoppingShooters, DieOfOneHit) {
    record.flags = kWithItem;
    auto* enemy = add<TerrainAimedShooter>(Vec2{400, 350}, kOnCeiling, &record);
    run_frames(5);
    EXPECT_EQ(hit_list->records[0].box.top, std::floor(enemy->position.y));
    EXPECT_EQ(hit_list->records[0].box.bottom, std::floor(enemy->position.y) + 32);
    enemy->note_hit_strength(0.01f);
    run_frames(1);
    EXPECT_FALSE(is_there<TerrainAimedShooter>());
    EXPECT_TRUE(is_there<DropItem>());
    EXPECT_EQ(stage->score, 300);
}

TEST_F(HoppingShooters, TakeTheirCourse) {
    stage->map->speed = 0.5f;
    player->velocity = {0, 1};
    for (s32 i = 0; i < 8; ++i) {
        Vec2 place{f32(300 + 60 * i), 240};
        record.flags = i % 4 == 3 ? kFromLeft : 0;
        if (i < 4) add<TerrainAimedShooter>(place, u8(i % 2), &record);
        else add<TerrainRandomShooter>(place, u8(i % 2), &record);
    }
    EXPECT_EQ(course(900), 3428109356u);
}
