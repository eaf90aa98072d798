#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <string>

namespace {

class Bullets : public StageTest {
protected:
    EnemyBullet* shoot(Vec2 place, f32 angle = 270, f32 speed = 4) {
        auto* bullet = create<EnemyBullet>(stage, place, 0, angle, speed);
        stage->add_object(bullet);
        return bullet;
    }
    u32 alive() { return u32(nodes_of<EnemyBullet>(stage->objects).size()); }
};

}  // namespace

TEST_F(Bullets, SomeNeverFly) {
    game_params->bullet_limit = 2;
    for (Vec2 place : {Vec2{300, 100}, Vec2{0, 100}, Vec2{0.5f, 100}, Vec2{300, 200}}) shoot(place);
    EXPECT_EQ(enemy_bullet_count, 4u);
    run_frames(1);
    EXPECT_EQ(alive(), 1u);  // one was left of the field, and two were too many as long as that one counted
    EXPECT_EQ(enemy_bullet_count, 1u);
    shoot({300, 100});
    run_frames(1);
    EXPECT_EQ(alive(), 2u);

    stage->objects->clear();
    EXPECT_EQ(enemy_bullet_count, 0u);
    stage->difficulty = kEasiestGame;
    shoot({300, 100});
    run_frames(1);
    EXPECT_EQ(alive(), 0u);
}

TEST_F(Bullets, FlyStraightAtTheirAngle) {
    struct {
        f32 angle;
        Vec2 velocity;
    } cases[] = {{0, {0, -4}}, {90, {4, 0}}, {180, {0, 4}}, {270, {-4, 0}}, {45, {2.828427f, -2.828427f}}};
    for (auto& c : cases) {
        EnemyBullet* bullet = shoot({320, 240}, c.angle);
        run_frames(10);
        EXPECT_NEAR(bullet->position.x, 320 + 10 * c.velocity.x, 1e-3) << c.angle;
        EXPECT_NEAR(bullet->position.y, 240 + 10 * c.velocity.y, 1e-3) << c.angle;
        EXPECT_EQ(f32(bullet->model->position.x), f32(bullet->position.x));
    }
}

TEST_F(Bullets, OnTheSecondDifficultyTheyCanBeShot) {
    shoot({638, 100}, 90, 0);
    run_frames(1);
    ASSERT_EQ(hit_list->count, 1u);
    const HitRecord& attack = hit_list->records[0];
    EXPECT_EQ(attack.role, kAttack);
    EXPECT_EQ(attack.box.left, 632);
    EXPECT_EQ(attack.box.right, 640);
    EXPECT_EQ(attack.box.bottom, 106);

    stage->objects->clear();
    stage->difficulty = kEasyGame;
    EnemyBullet* bullet = shoot({638, 100}, 90, 0);
    run_frames(1);
    ASSERT_EQ(hit_list->count, 2u);
    EXPECT_EQ(hit_list->records[1].role, kTarget);
    EXPECT_EQ(hit_list->records[1].box.right, 640);
    bullet->note_hit_strength(1);
    run_frames(1);
    EXPECT_EQ(alive(), 0u);
}

TEST_F(Bullets, EndAtTheGroundAtTheirVictimAndOutside) {
    stage->map->cells[6 * 40 + 10] = 1;  // x 160 to 175, y 96 to 111
    shoot({180, 100});
    run_frames(1);
    EXPECT_EQ(alive(), 1u);
    run_frames(1);
    EXPECT_EQ(alive(), 0u);
    auto sparks = nodes_of<EffectObject>(stage->effects);
    ASSERT_EQ(sparks.size(), 1u);
    EXPECT_EQ(sparks[0]->position.x, 172);
    stage->effects->clear();

    EnemyBullet* striking = shoot({300, 300});
    shoot({2, 300}, 270, 10);
    shoot({2, 300}, 270, 20);
    run_frames(1);
    EXPECT_EQ(alive(), 2u);  // one is just outside
    striking->set_hit(player, 0, {});
    run_frames(1);
    EXPECT_EQ(alive(), 0u);
    EXPECT_TRUE(stage->effects->empty());
}

TEST_F(Bullets, SomeObjectsThatActAsGroundLetThemPass) {
    constexpr u32 kPassable = 0x14, kSolid = 4;
    for (u32 flags : {kPassable, kSolid}) {
        EnemyBullet* bullet = shoot({300, 100}, 90, 0);
        bullet->update();
        ground_list->add({290, 90, 310, 110}, flags, nullptr);
        bullet->update();
        EXPECT_EQ(bullet->state, flags == kSolid ? kFinished : kRunning);
        ground_list->clear();
    }
}
