/*
 * Tests an enemy whose head draws a row of parts along the trail of places it has been. The tests
 * let it run its course, measure the gaps between its parts and shoot it until the score changes.
 * The member enemy is the one added last.
 */
#include "guest/stage_objects/part_array_enemy.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"
#include "tests/support/stage.h"

namespace {

class Worms : public StageTest {
protected:
    PartArrayEnemy* add(s32 variant, f32 y = 400) {
        PlacementRecord record{};
        record.param_a = 2, record.param_b = 500;
        enemy = create<PartArrayEnemy>(stage, Vec2{400, y}, 8, variant, &record);
        stage->add_object(enemy);
        return enemy;
    }
    bool is_gone() { return stage->objects->empty(); }

    PartArrayEnemy* enemy;
};

}  // namespace

TEST_F(Worms, RiseTurnAndLeave) {
    // Variants 0 and 2 start low, at y 400, and variants 1 and 3 high, at 80.
    for (s32 variant = 0; variant < 4; ++variant) add(variant, variant % 2 == 0 ? 400 : 80);
    EXPECT_EQ(course(900), 2661729664u);
    EXPECT_TRUE(is_gone());
}

TEST_F(Worms, PartsFollowTheHeadAtTheirDistance) {
    add(0);
    run_frames(93 + 80);
    ASSERT_EQ(enemy->parts.size(), 8u);
    Vec2 last = enemy->position;
    for (const PartArrayEnemy::Part& part : enemy->parts) {
        // Each part is measured from the one before it and the first from the head, so an error
        // cannot add up along the row.
        EXPECT_NEAR(length(part.position - last), 27, 4);
        last = part.position;
    }

    // A way that never gets far enough ends with the oldest place.
    for (u32 i = 0; i < PartArrayEnemy::kTrailLength; ++i) enemy->trail[i] = {400, 200 + f32(i % 2)};
    // The trail now only swings between y 200 and 201, and the head hardly moves. No stretch of it
    // is 27 long, so the last part has to settle for the trail's end and stay near 200.
    enemy->speed = 0.01f;
    enemy->position = {400, 200};
    run_frames(1);
    EXPECT_NEAR(enemy->parts[7].position.y, 200, 1);
}

TEST_F(Worms, FallApartWhenShot) {
    add(2);
    run_frames(150);
    u32 score = stage->score;
    // At most 40 shots of strength 1, seven frames apart. The loop stops at the first change of
    // score, which must be the full 1500.
    for (u32 shot = 0; shot < 40 && stage->score == score; ++shot) {
        enemy->note_hit_strength(1);
        run_frames(7);
    }
    EXPECT_EQ(stage->score, score + 1500);
    run_frames(400);
    EXPECT_TRUE(is_gone());
}
