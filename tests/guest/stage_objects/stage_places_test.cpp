/*
 * Checks objects that act because of where they are: events that fire as the stage scrolls, bonus
 * points for passing close by, and wave enemies that start in the air or in the ground. Each
 * object gets its own placement record, copied to the guest heap, and the map's speed carries it
 * along.
 */
#include "guest/object_framework/drop_item.h"
#include "guest/stage_objects/bonus_score_object.h"
#include "guest/stage_objects/stage_event_object.h"
#include "guest/stage_objects/wave_enemy.h"
#include "tests/support/stage.h"

namespace {

class StagePlaces : public StageTest {
protected:
    PlacementRecord* record(PlacementRecord contents) {
        auto* made = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        *made = contents;
        return made;
    }
};

}  // namespace

TEST_F(StagePlaces, ThingsHappenOnceWhenTheyComeIntoTheField) {
    using Event = StageEventObject;
    stage->map->speed = 10;
    stage->add_object(
        create<Event>(stage, Vec2{45, 100}, 0, record({PlacementRecord::kRestartPoint, 700, 80, 0, 3, 29})));
    stage->add_object(create<Event>(stage, Vec2{25, 100}, 0, record({PlacementRecord::kView, 0, 0, 0, 5, 60, 90})));
    stage->add_object(create<Event>(stage, Vec2{700, 100}, 0, record({PlacementRecord::kExit})));
    // The places move 10 units a frame. After four frames those at 45 and 25 are at 5 and -15, so
    // only the second has fired; the fifth frame takes the first to -5 and the exit from 700 to
    // 650.
    run_frames(4);
    EXPECT_EQ(stage->wanted_view[1], 60);
    EXPECT_EQ(stage->restart_point.x, 0);
    run_frames(1);
    EXPECT_EQ(stage->restart_point.x, 700);
    EXPECT_EQ(stage->restart_view[1], 29);
    EXPECT_EQ(nodes_of<Event>(stage->objects).size(), 1u);
    EXPECT_EQ(stage->target_point.x, 650);
}

TEST_F(StagePlaces, PointsAreForWhoFliesPastThemNearEnough) {
    struct Case {
        s16 points, reach;
        u32 score;
    };
    stage->map->speed = 10;
    // A point in the record is worth ten in the score, a negative value adds nothing, and a reach
    // of 30 is too short for this offset.
    for (Case c : {Case{50, 100, 500}, {500, 100, 5000}, {-3, 100, 0}, {50, 30, 0}}) {
        stage->score = 0;
        stage->add_object(create<BonusScoreObject>(stage, player->position + Vec2{55, 20},
                                                   record({.param_a = c.points, .param_b = c.reach})));
        run_frames(10);
        EXPECT_EQ(stage->score, c.score) << c.points;
        stage->objects->clear();
    }
}

TEST_F(StagePlaces, WaveEnemiesFlyInOrComeOutOfTheGround) {
    for (s32 x = 30; x < 40; ++x) stage->map->cells[28 * stage->map->width + x] = 1;
    stage->map->speed = 1;
    stage->add_object(create<WaveEnemy>(stage, Vec2{600, 120}));
    stage->add_object(create<WaveEnemy>(stage, Vec2{600, 452}));
    EXPECT_EQ(course(400), 3212553015u);
    EXPECT_TRUE(nodes_of<WaveEnemy>(stage->objects).empty());
}
