/*
 * Puts aimed shooters on the ground or ceiling of a test stage and follows how they land, shoot,
 * turn, walk and die. A test fills the shared placement record, adds an enemy with it, runs frames
 * and compares positions, shots, score or the enemy's own fields. The record has to be set before
 * the enemy is added. Surfaces put an enemy at y 383 on the ground and 96 on the ceiling, and
 * tests that aren't about landing mostly start it there.
 */
#include "guest/stage_objects/aimed_shooter_enemy.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/ground.h"

namespace {

using Angles = std::vector<s32>;
constexpr u8 kOnGround = 0, kOnCeiling = 1;

class AimedShooters : public GroundTest {
protected:
    PlacementRecord record{};
};

}  // namespace

TEST_F(AimedShooters, FindTheirSurface) {
    auto* on_ground = add<AimedShooterEnemy>(Vec2{300, 363}, kOnGround, 0, &record);
    auto* on_ceiling = add<AimedShooterEnemy>(Vec2{300, 116}, kOnCeiling, 0, &record);
    auto* in_ground = add<AimedShooterEnemy>(Vec2{400, 395}, kOnGround, 0, &record);
    // They move 8 pixels a frame, and the last step is cut short at the surface: 379 + 4 = 383.
    // One that starts inside the ground is pushed out the same way.
    f32 falls[] = {371, 379, 383, 383}, rises[] = {108, 100, 96, 96}, climbs[] = {387, 383, 383, 383};
    for (int frame = 0; frame < 4; ++frame) {
        run_frames(1);
        EXPECT_EQ(on_ground->position.y, falls[frame]) << frame;
        EXPECT_EQ(on_ceiling->position.y, rises[frame]) << frame;
        EXPECT_EQ(in_ground->position.y, climbs[frame]) << frame;
    }
}

TEST_F(AimedShooters, ShootAtWhoIsInFrontOfThem) {
    struct {
        Vec2 player;
        u8 on_ceiling;
        s32 variant;
        Angles shots;
    } cases[] = {
        {{200, 200}, kOnGround, 0, {315}},  {{200, 200}, kOnGround, 1, {326, 304}},  // bullets fly at 64 angles
        {{200, 300}, kOnCeiling, 0, {225}}, {{300, 120}, kOnGround, 0, {}},          // above
        {{560, 200}, kOnGround, 0, {}},                                              // behind
    };
    for (auto& c : cases) {
        player->position = c.player;
        add<AimedShooterEnemy>(Vec2{400, f32(c.on_ceiling ? 96 : 383)}, c.on_ceiling, c.variant, &record);
        EXPECT_EQ(next_shots(85), c.shots) << c.player.x << " " << c.player.y;
        // Otherwise the enemy and bullets of this case would add to the next one's shots.
        stage->objects->clear();
    }
}

TEST_F(AimedShooters, TurnRoundAndWalkTowardsThePlayer) {
    player->position = {600, 380};
    auto* enemy = add<AimedShooterEnemy>(Vec2{400, 383}, kOnGround, 0, &record);
    run_frames(91);
    // It begins by walking left, away from the player, and covers 90 pixels.
    EXPECT_EQ(enemy->position.x, 310);
    // The result is dropped, so that the next call tells only of the twelve frames in between.
    draws();
    run_frames(12);
    EXPECT_EQ(draws(), 1);
    EXPECT_TRUE(enemy->faces_right);
    EXPECT_GT(enemy->velocity.x, 0);
    stage->halt_request = 2;  // a solid block wants everybody to stay
    run_frames(1);
    stage->halt_request = 0;
    run_frames(150);
    EXPECT_EQ(enemy->velocity.x, 0);
}

TEST_F(AimedShooters, ComeFromBehindOnceTheirPlaceHasPassed) {
    record.flags = kFromLeft;
    stage->map->speed = 1;
    auto* enemy = add<AimedShooterEnemy>(Vec2{60, 383}, kOnGround, 0, &record);
    // At a speed of 1 the place at x 60 needs about 60 frames to leave the screen. After 40 the
    // enemy is still hidden and not in the hit list; after 100 it has come in.
    run_frames(40);
    EXPECT_TRUE(enemy->model->is_hidden());
    EXPECT_EQ(hit_list->count, 0);
    run_frames(60);
    EXPECT_FALSE(enemy->model->is_hidden());
    EXPECT_EQ(hit_list->count, 2);
    EXPECT_GT(enemy->position.x, 60);
}

TEST_F(AimedShooters, DieOfOneHitWithoutPartingShots) {
    stage->loop = 1;
    for (int i = 0; i < 4; ++i) {
        auto* enemy = add<AimedShooterEnemy>(Vec2{400, 383}, kOnGround, 0, &record);
        run_frames(2);
        enemy->note_hit_strength(1);
        run_frames(1);
        // Bullets would be in this list too, so an empty one means it fired none as it died.
        EXPECT_TRUE(stage->objects->empty());
    }
    // Four enemies at 300 each.
    EXPECT_EQ(stage->score, 1200);
}

// No number leads here, but the states are there.
TEST_F(AimedShooters, PatrolBetweenTheFieldsEnds) {
    auto* enemy = add<AimedShooterEnemy>(Vec2{100, 383}, kOnGround, 1, &record);
    run_frames(1);
    // Set by hand, as nothing else in the tests gets it into this state.
    enemy->step = 100;
    run_frames(45);
    EXPECT_TRUE(enemy->faces_right);  // it has turned at the left end
    enemy->step = 100;
    enemy->walk_frames = 0;
    // One bullet up and to the right, though variant 1 shot two at a time above.
    EXPECT_EQ(next_shots(), Angles{45});
}

TEST_F(AimedShooters, TakeTheirCourse) {
    stage->map->speed = 0.5f;
    player->velocity = {0, 1};
    for (s32 i = 0; i < 8; ++i) {
        // Each variant gets four enemies, alternately for ground and ceiling: two plain ones, one
        // with an item and one from the left. From y 240 they all have to find their surface
        // first.
        record.flags = i % 4 == 3 ? kFromLeft : i % 4 == 2 ? kWithItem : 0;
        add<AimedShooterEnemy>(Vec2{f32(150 + 60 * i), 240}, u8(i % 2), i / 4, &record);
    }
    EXPECT_EQ(course(900), 1655974944u);
}
