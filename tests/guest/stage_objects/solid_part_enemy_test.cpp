/*
 * Tests a solid enemy that bounces between ground and ceiling and blocks the way, and thrown
 * debris that settles on it or on the ground. Debris in flight is in the stage's object list. Once
 * it has settled on an enemy, it moves to that enemy's own list and follows it. Ground and ceiling
 * come from the fixture's map, at y 384 and 96.
 */
#include "guest/stage_objects/solid_part_enemy.h"
#include "guest/object_framework/drop_item.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/debris_thrower_enemy.h"
#include "guest/stage_objects/enemy_part.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/ground.h"

namespace {

class SolidParts : public GroundTest {
protected:
    SolidPartEnemy* add_enemy(const Vec2& place) {
        auto* enemy = create<SolidPartEnemy>(stage, place);
        stage->add_object(enemy, PlayStage::kEarly);
        return enemy;
    }
    void throw_debris(s16 parts, s16 height) {
        auto* record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        *record = {.param_a = parts, .param_b = height};
        add<DebrisThrowerEnemy>(Vec2{600, 240}, record);
    }
    void destroy(StageObject* object) {
        // One point left and a hit of one: the object ends in the next frame, whatever it had
        // before.
        object->hit_points = object->hit_strength = 1;
        run_frames(1);
    }
    EnemyPart* thrown_part(const Vec2& place, const Vec2& velocity) { return add<EnemyPart>(place, velocity, 0u); }
    std::size_t thrown() { return nodes_of<EnemyPart>(stage->objects).size(); }
};

}  // namespace

TEST_F(SolidParts, TakeTheirCourse) {
    stage->map->speed = 0.5;
    add_enemy({500, 200});
    throw_debris(12, 300);
    EXPECT_EQ(course(600), 658919744u);
}

TEST_F(SolidParts, BounceBetweenGroundAndCeiling) {
    auto* enemy = add_enemy({400, 200});
    // Up is the smaller y, so the highest place is a minimum and starts from the bottom of the
    // screen.
    f32 highest = 480, lowest = 0;
    for (u32 frame = 0; frame < 3000; ++frame) {
        run_frames(1);
        highest = std::min<f32>(highest, enemy->position.y);
        lowest = std::max<f32>(lowest, enemy->position.y);
    }
    // The enemy turns 32 before the ceiling and 32 before the ground, so its edge touches them and
    // not its middle.
    EXPECT_NEAR(highest, 96 + 32, 1);
    EXPECT_NEAR(lowest, 384 - 32, 1);
}

TEST_F(SolidParts, OpenTheWayWhenTheyAreShot) {
    auto* enemy = add_enemy({400, 240});
    run_frames(1);
    for (s32 dy : {-60, 60}) EXPECT_EQ(stage->map->hit_test({400, 240 + dy}, 1), kSolidObject);
    destroy(enemy);
    EXPECT_EQ(stage->score, 800);
    run_frames(30);
    // The shot enemy parts in the middle. At 60 from it the way is free after 30 frames, while at
    // 110 the two halves are still solid.
    for (s32 dy : {-60, 60}) EXPECT_EQ(stage->map->hit_test({400, 240 + dy}, 1), 0);
    for (s32 dy : {-110, 110}) EXPECT_EQ(stage->map->hit_test({400, 240 + dy}, 1), kSolidObject);
    stage->map->speed = 10;
    run_frames(60);
    EXPECT_TRUE(stage->early_objects->empty());
}

TEST_F(SolidParts, DebrisSettlesOnThemAndMovesAlong) {
    auto* enemy = add_enemy({400, 240});
    // One piece flies in above the enemy's middle and one below, so that each settles on a
    // different half.
    for (f32 y : {180, 300}) thrown_part({440, y}, {-4, 0});
    run_frames(20);
    EXPECT_EQ(thrown(), 0);
    auto settled = nodes_of<EnemyPart>(enemy->settled_parts);
    ASSERT_EQ(settled.size(), 2);
    // Measured from the enemy, which goes on bouncing, so a steady distance means that the piece
    // moves along.
    auto distance = [&](u32 i) { return settled[i]->model->get_position().y - enemy->position.y; };
    f32 upper = distance(0), lower = distance(1);
    run_frames(40);
    EXPECT_NEAR(distance(0), upper, 1);
    EXPECT_NEAR(distance(1), lower, 1);
    destroy(enemy);
    run_frames(31);
    // The halves move 80 up and 80 down, and each piece goes with its own.
    EXPECT_NEAR(distance(0), upper - 80, 1);
    EXPECT_NEAR(distance(1), lower + 80, 1);

    // A settled piece can still be shot: 100 points on top of the enemy's 800, and it leaves an
    // item.
    settled[0]->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 900);
    EXPECT_EQ(nodes_of<DropItem>(stage->objects).size(), 1);
    EXPECT_EQ(nodes_of<EnemyPart>(enemy->settled_parts).size(), 1);
}

TEST_F(SolidParts, DebrisStaysWhereItMeetsTheGround) {
    auto* part = thrown_part({300, 370}, {-2, 2});
    run_frames(20);
    // At 2 a frame it falls the 14 to the ground in seven frames and stays there. From then on
    // only the map moves it, 20 in ten frames.
    EXPECT_EQ(part->position.y, 384);
    stage->map->speed = 2;
    f32 x = part->position.x;
    run_frames(10);
    EXPECT_EQ(part->position.x, x - 20);
    run_frames(200);
    EXPECT_EQ(thrown(), 0);
}

TEST_F(SolidParts, SwarmsHaveAsManyPiecesAsTheirRecordSays) {
    // The five come last, so no pieces of an earlier round are in the count. The thrower itself
    // has gone after one frame each time.
    for (s16 parts : {-1, 0, 5}) {
        throw_debris(parts, 100);
        run_frames(1);
        EXPECT_EQ(thrown(), std::max<s16>(parts, 0));
        EXPECT_TRUE(nodes_of<DebrisThrowerEnemy>(stage->objects).empty());
    }
}
