/*
 * Tests a moving piece of ground that carries turrets on its upper and lower side. Two decimal
 * numbers in the placement record lay out the turrets, which are children of the carrier with
 * places relative to it.
 */
#include "guest/stage_objects/shooter_carrier_enemy.h"
#include "guest/stage_objects/pattern_shooter_enemy.h"
#include "tests/support/ground.h"

namespace {

class ShooterCarriers : public GroundTest {
protected:
    ShooterCarrierEnemy* add_carrier(s16 speed, s16 upper, s16 lower) {
        PlacementRecord record{.param_a = speed, .param_b = upper, .param_c = lower};
        auto* carrier = create<ShooterCarrierEnemy>(stage, Vec2{400, 240}, &record);
        stage->add_object(carrier, PlayStage::kEarly);
        run_frames(2);
        return carrier;
    }
};

}  // namespace

TEST_F(ShooterCarriers, TakeTheirCourse) {
    stage->map->speed = 0.5;
    add_carrier(-2, 1001, 120);
    EXPECT_EQ(course(600), 1171950038u);
}

TEST_F(ShooterCarriers, HaveATurretForEachDigit) {
    // Each digit is a place, 32 apart from x -48 to 48, and 0 leaves it empty. 305 reads as 0305:
    // turrets at -16 and 48 above. 1000 puts one at -48 below. Here 3 and 5 carry an item, and 1
    // does not.
    auto* carrier = add_carrier(0, 305, 1000);
    struct {
        f32 x, y;
        bool carries_item;
    } turrets[] = {{-16, -16, true}, {48, -16, true}, {-48, 16, false}};
    auto found = nodes_of<PatternShooterEnemy>(&carrier->children);
    ASSERT_EQ(found.size(), std::size(turrets));
    for (std::size_t i = 0; i < found.size(); ++i) {
        EXPECT_EQ(found[i]->position.x, turrets[i].x);
        EXPECT_EQ(found[i]->position.y, turrets[i].y);
        EXPECT_EQ(found[i]->carries_item, turrets[i].carries_item);
        EXPECT_EQ(found[i]->mounting_angle, turrets[i].y < 0 ? 0 : 180);
    }
    found[0]->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(nodes_of<PatternShooterEnemy>(&carrier->children).size(), 2);
}

TEST_F(ShooterCarriers, AreGroundAndComeRoundAgain) {
    for (s16 speed : {-4, 4}) {
        auto* carrier = add_carrier(speed, 0, 0);
        Vec2i place = floored(carrier->position);
        EXPECT_NE(stage->map->hit_test({place.x + 60, place.y + 10}, 1), 0);
        f32 y = carrier->position.y;
        // At 4 a frame, 136 frames cover 544, the whole round, so the carrier is back at the same
        // height in either direction.
        run_frames(544 / 4);
        EXPECT_EQ(carrier->position.y, y);
        stage->early_objects->clear();
    }
}
