#include "guest/display/model_instance_b.h"
#include "guest/stage_objects/pattern_shooter_enemy.h"
#include "guest/stage_objects/terrain_cannon_enemy.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/ground.h"

namespace {

using Angles = std::vector<s32>;
constexpr u8 kOnGround = 0, kOnCeiling = 1;

class GroundGuns : public GroundTest {
protected:
    PlacementRecord record{};

    PatternShooterEnemy* add_turret(Vec2 place, f32 angle) {
        return add<PatternShooterEnemy>(place, u8(0), &record, angle);
    }
};

}  // namespace

TEST_F(GroundGuns, TurretsFollowThePlayerAsFarAsTheyCanTurn) {
    struct {
        Vec2 player;
        f32 mounting, barrel;
    } cases[] = {
        {{300, 100}, 0, 0},   {{500, 172}, 0, 45},  {{100, 172}, 0, -45},  {{600, 300}, 0, 76},
        {{100, 470}, 0, -90}, {{300, 470}, 180, 0}, {{100, 470}, 180, 70},
    };
    for (auto& c : cases) {
        auto* turret = add_turret({300, 384}, c.mounting);
        player->position = c.player;
        run_frames(150);
        EXPECT_NEAR(turret->barrel_angle, c.barrel, 2) << c.player.x << " " << c.player.y << " " << c.mounting;
        stage->objects->clear();
    }
}

TEST_F(GroundGuns, TurretsLookDifferentInTwoStages) {
    struct {
        u32 stage, texture;
        Vec2 straight_up, right;
    } cases[] = {{1, 1, {128, 80}, {112, 96}},
                 {2, 2, {128, 0}, {112, 16}},
                 {3, 1, {128, 80}, {112, 96}},
                 {4, 2, {128, 216}, {0, 232}}};
    for (auto& c : cases) {
        stage->stage = c.stage;
        player->position = {300, 100};
        auto* turret = add_turret({300, 384}, 0);
        run_frames(150);
        EXPECT_EQ(turret->model->command.texture, c.texture);
        EXPECT_EQ(turret->model->command.source.x, c.straight_up.x) << c.stage;
        EXPECT_EQ(turret->model->command.source.y, c.straight_up.y) << c.stage;
        player->position = {600, 470};
        run_frames(150);
        EXPECT_EQ(turret->model->command.source.x, c.right.x) << c.stage;
        EXPECT_EQ(turret->model->command.source.y, c.right.y) << c.stage;
        stage->objects->clear();
    }
}

TEST_F(GroundGuns, TurretsFireFromTheirBarrelUnlessThePlayerIsClose) {
    player->position = {300, 100};
    add_turret({300, 384}, 0);
    EXPECT_EQ(next_shots(), Angles{0});
    game_params->hold_fire_distance = 1e6f;
    EXPECT_EQ(next_shots(), Angles{});
}

TEST_F(GroundGuns, CarriedTurretsGoWhereTheirCarrierGoes) {
    auto* carrier = add<StageObject>(Vec2{300, 200}, Vec2{});
    auto* turret = add<PatternShooterEnemy>(static_cast<SimpleObject*>(carrier), Vec2{-20, 10}, 0, u8(1), 0.0f);
    stage->map->speed = 1;
    run_frames(5);
    carrier->position = {350, 220};
    run_frames(1);
    EXPECT_EQ(turret->position.x, -20);
    EXPECT_EQ(turret->model->position.x, 330);
    EXPECT_EQ(turret->model->position.y, 230);
    EXPECT_EQ(hit_list->records[0].box.top, 230 - 12 - 16);
}

TEST_F(GroundGuns, TanksLookForTheirSurface) {
    struct {
        f32 y;
        u8 on_ceiling;
        f32 found;
    } cases[] = {{350, kOnGround, 383}, {384, kOnGround, 383}, {300, kOnGround, 364}, {120, kOnCeiling, 96}};
    for (auto& c : cases) {
        draws();
        auto* tank = add<TerrainCannonEnemy>(Vec2{300, c.y}, c.on_ceiling, &record);
        EXPECT_EQ(draws(), 4);
        EXPECT_EQ(tank->position.y, c.found);
    }
}

TEST_F(GroundGuns, TanksStayOnTheirLedge) {
    set_cells(0, 24, 16, 0);
    set_cells(22, 24, 18, 0);  // ground from 256 to 351
    auto* tank = add<TerrainCannonEnemy>(Vec2{300, 380}, kOnGround, &record);
    f32 leftmost = 300, rightmost = 300;
    for (int frame = 0; frame < 2000; ++frame) {
        run_frames(1);
        leftmost = std::min<f32>(leftmost, tank->position.x);
        rightmost = std::max<f32>(rightmost, tank->position.x);
    }
    EXPECT_NEAR(leftmost, 256 + 16, 1);
    EXPECT_NEAR(rightmost, 351 - 16, 1);
}

TEST_F(GroundGuns, TanksRaiseTheirGunAndFireStraightOut) {
    for (auto [side, angle] : {std::pair{kOnGround, 0}, {kOnCeiling, 180}}) {
        auto* tank = add<TerrainCannonEnemy>(Vec2{300, f32(side ? 100 : 380)}, side, &record);
        while (!tank->gun_is_up) run_frames(1);
        EXPECT_EQ(next_shots(15), Angles{});  // ten frames' animation, and a pause
        EXPECT_EQ(next_shots(1), Angles{angle});
        EXPECT_FALSE(tank->gun_is_up);
        stage->objects->clear();
    }
}

TEST_F(GroundGuns, DieOfOneHitOrLeave) {
    auto* turret = add_turret({300, 384}, 0);
    auto* tank = add<TerrainCannonEnemy>(Vec2{300, 380}, kOnGround, &record);
    run_frames(2);
    turret->note_hit_strength(0.1f);
    tank->note_hit_strength(0.1f);
    run_frames(1);
    EXPECT_TRUE(stage->objects->empty());
    EXPECT_EQ(stage->score, 400);

    stage->map->speed = 4;
    add_turret({20, 384}, 0);
    add<TerrainCannonEnemy>(Vec2{20, 380}, kOnGround, &record);
    run_frames(30);
    EXPECT_TRUE(stage->objects->empty());
    EXPECT_EQ(stage->score, 400);
}

TEST_F(GroundGuns, TakeTheirCourse) {
    stage->map->speed = 0.5f;
    player->velocity = {0, 1};
    for (s32 i = 0; i < 4; ++i) {
        f32 x = f32(300 + 80 * i);
        add_turret({x, f32(i % 2 ? 96 : 384)}, i % 2 ? 180 : 0);
        add<TerrainCannonEnemy>(Vec2{x + 40, f32(i % 2 ? 110 : 370)}, u8(i % 2), &record);
    }
    EXPECT_EQ(course(900), 265896031u);
}
