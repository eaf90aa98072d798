/*
 * Tests solid enemies that shoot: turrets that open for the player, a hub with parts around it and
 * a ring that stops the map. Their shots are counted in capped_shot_count, which limits how many
 * may fly at once. Closed turrets are ground but no target, so the tests ask both the map and the
 * hit list.
 */
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/capped_shot.h"
#include "guest/stage_objects/dual_state_solid_enemy.h"
#include "guest/stage_objects/map_bounds_enemy.h"
#include "guest/stage_objects/part_carrier_object.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

namespace {

class SolidShooters : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        // High enough that the limit plays no part, except in the test that lowers it.
        game_params->capped_shot_base = 100;
        // The count lies outside the stage, so shots of an earlier test could still be in it.
        capped_shot_count.get() = 0;
    }
    DualStateSolidEnemy* add_turret(const Vec2& place, u32 kind = 0, u8 emerges = 0) {
        auto* turret = create<DualStateSolidEnemy>(stage, place, kind, Vec2{1, 1}, nullptr, emerges, 0.0f);
        stage->add_object(turret, PlayStage::kEarly);
        return turret;
    }
    PartCarrierObject* add_carrier(u32 parts) {
        auto* record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        auto* carrier = create<PartCarrierObject>(stage, Vec2{400, 240}, parts, record);
        stage->add_object(carrier, PlayStage::kEarly);
        return carrier;
    }
    void add_ring(u32 count, s32 stay_frames, f32 speed) {
        Vec2 middle{320, 240}, scale{1, speed < 0 ? 1.0f : -1.0f};
        for (u32 i = 0; i < count; ++i) {
            // Divided as whole numbers before the conversion. Three give 0, 120 and 240, and a
            // count that does not divide 360 gets angles rounded down.
            f32 angle = f32(360 * i / count);
            stage->add_object(create<MapBoundsEnemy>(stage, middle, scale, stay_frames, angle, speed),
                              PlayStage::kEarly);
        }
    }
    void destroy(StageObject* object) {
        object->hit_points = 1;
        object->hit_strength = 1;
        run_frames(1);
    }
    bool is_solid(s32 x, s32 y) { return stage->map->hit_test({x, y}, 1) == kSolidObject; }
    std::size_t shots() { return nodes_of<CappedShot>(stage->objects).size(); }
    // Looks only at the records now in the hit list, so the answer holds for the last frame that
    // was run.
    bool is_target(SimpleObject* object) {
        for (u32 i = 0; i < hit_list->count; ++i)
            if (hit_list->records[i].object == object && hit_list->records[i].role == kTarget) return true;
        return false;
    }
};

}  // namespace

TEST_F(SolidShooters, TakeTheirCourse) {
    stage->map->speed = 0.5;
    add_turret({500, 240});
    add_turret({400, 300}, 1);
    add_carrier(3);
    EXPECT_EQ(course(600), 3835170884u);
    stage->early_objects->clear();
    add_ring(5, 300, -2);
    add_ring(5, 300, 2);
    EXPECT_EQ(course(900), 1770048865u);
}

TEST_F(SolidShooters, OpenOnlyForThePlayer) {
    auto* turret = add_turret({400, 240});
    // With the player behind it the turret stays shut: solid, no target and no shots.
    player->position = {600, 240};  // behind it
    run_frames(100);
    EXPECT_EQ(shots(), 0);
    EXPECT_TRUE(is_solid(400, 240));
    EXPECT_FALSE(is_target(turret));

    player->position = {100, 240};
    run_frames(30);
    EXPECT_TRUE(is_target(turret));
    run_frames(30);
    EXPECT_EQ(shots(), 2);
    EXPECT_EQ(capped_shot_count, 2);

    destroy(turret);
    EXPECT_EQ(stage->score, 500);
    run_frames(100);
    // The shot turret must also take its solid place out of the map, or an unseen obstacle would
    // stay.
    EXPECT_FALSE(is_solid(400, 240));
    EXPECT_FALSE(is_target(turret));
}

TEST_F(SolidShooters, HoldFireWhenEnoughShotsFly) {
    // With room for one shot, the second is held back. In the test above, two fly after the same
    // 60 frames.
    game_params->capped_shot_base = 1;
    add_turret({400, 240});
    run_frames(60);
    EXPECT_EQ(shots(), 1);
}

TEST_F(SolidShooters, TheirShotsCanBeShotDown) {
    auto add_shot = [&](const Vec2& velocity) {
        auto* shot = create<CappedShot>(stage, Vec2{300, 100}, velocity);
        stage->add_object(shot);
        run_frames(3);
        return shot;
    };
    add_shot({1, 0})->hit_strength = 1;
    run_frames(1);
    EXPECT_EQ(stage->score, 50);
    add_shot({100, 0});  // leaves the field
    run_frames(30);
    EXPECT_EQ(shots(), 0);
    // Both ends of a shot, being hit and leaving the field, have to lower the count. Otherwise the
    // turrets would fall silent for good.
    EXPECT_EQ(capped_shot_count, 0);
}

TEST_F(SolidShooters, OfALargeEnemyComeAndGo) {
    // This kind stays only as long as the event word says that its summoner lives. It starts
    // hidden below y 400, rises to its place at 300 and sinks again when the word is cleared.
    stage->event_word = PlayStage::kSummonerLives;
    auto* turret = add_turret({400, 300}, 0, 1);
    run_frames(1);
    f32 hidden = turret->position.y;
    EXPECT_GT(hidden, 400);
    run_frames(300);
    EXPECT_EQ(turret->position.y, 300);
    EXPECT_GT(shots(), 0);
    stage->event_word = 0;
    run_frames(100);
    EXPECT_GT(turret->position.y, 380);
    run_frames(200);
    EXPECT_TRUE(stage->early_objects->empty());
}

// The file decides how many frames its turn has.
TEST_F(SolidShooters, TurnRoundInAnyNumberOfFrames) {
    std::vector<AnimationFileMaker::Animation> animations(201, {{{10}}});
    // Twelve frames of 2 make a turn of 24, and all the other animations have a single frame.
    animations[120].frames.assign(12, {2});
    animation_set = AnimationFileMaker::load(animations);
    stage->event_word = PlayStage::kSummonerLives;
    auto* turret = add_turret({300, 300}, 0, 1);
    player->position = {600, 300};  // behind it
    for (u32 frame = 0; frame < 400 && turret->phase != DualStateSolidEnemy::kTurning; ++frame) run_frames(1);
    // Looks before it runs each frame, so the frame in which the turn began is checked too. The
    // turret must be solid throughout.
    for (u32 frame = 0; frame < 24; ++frame, run_frames(1)) EXPECT_TRUE(is_solid(300, 300)) << frame;
    run_frames(30);
    EXPECT_EQ(turret->scale.x, -1);
    EXPECT_TRUE(is_target(turret));
}

TEST_F(SolidShooters, AHubGoesWithItsLastPart) {
    auto* carrier = add_carrier(3);
    run_frames(10);
    EXPECT_TRUE(is_solid(400, 240));
    for (u32 i = 0; i < 3; ++i) {
        EXPECT_EQ(stage->score, 500 * i);
        destroy(carrier->parts[i]);
    }
    // Three parts at 500 make 1500. The other 1500 are for the hub, which goes with its last part.
    EXPECT_EQ(stage->score, 3000);
    run_frames(1);
    EXPECT_FALSE(is_solid(400, 240));
    run_frames(70);
    EXPECT_TRUE(stage->early_objects->empty());

    add_carrier(3);
    // A whole hub leaves with the map: 200 frames at 4 carry it 800 to the left, past the edge of
    // the screen.
    stage->map->speed = 4;
    run_frames(200);
    EXPECT_TRUE(stage->early_objects->empty());
}

TEST_F(SolidShooters, ARingStopsTheStage) {
    stage->map->speed = 2;
    add_ring(3, 100, -2);
    // Creating the ring is enough to stop the map, before any frame has run.
    EXPECT_EQ(stage->map->speed, 0);
    run_frames(300);
    auto ring = nodes_of<MapBoundsEnemy>(stage->early_objects);
    ASSERT_EQ(ring.size(), 3);
    destroy(ring[0]);
    EXPECT_EQ(stage->score, 500);
    run_frames(45);
    EXPECT_EQ(nodes_of<MapBoundsEnemy>(stage->early_objects).size(), 2);
    run_frames(400);
    EXPECT_TRUE(stage->early_objects->empty());
    // The two that were not shot leave by themselves and give no points.
    EXPECT_EQ(stage->score, 500);
}
