/*
 * Runs one-line scripts whose create command makes an object of the stage, then inspects what was
 * made. The number after create chooses the kind and the others are its parameters. Stage
 * positions become screen positions by taking off the scroll, which is 100 throughout. Most kinds
 * land in stage->objects, but rings go to stage->early_objects.
 */
#include "guest/object_framework/eruption.h"
#include "guest/stage_objects/child_launcher_enemy.h"
#include "guest/stage_objects/fixed_target_enemy.h"
#include "guest/stage_objects/homing_enemy.h"
#include "guest/stage_objects/map_bounds_enemy.h"
#include "tests/support/scripts.h"

namespace {

class FixedObjects : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        stage->map->scroll = {100, 0};
    }
    void create_from(const std::string& command) { frames_to_end(start_text(command + "\n end")); }
};

}  // namespace

TEST_F(FixedObjects, AppearWhereTheStageHasThem) {
    create_from("create 2 740 30 60");
    auto* eruption = nodes_of<Eruption>(stage->objects).at(0);
    // 740 in the stage, less the scroll of 100.
    EXPECT_EQ(eruption->position.x, 640);
    EXPECT_EQ(eruption->position.y, 30);
    EXPECT_EQ(eruption->duration, 60);
    EXPECT_TRUE(eruption->reverse);
    for (const char* command : {"create 9 740 30", "create 10 740 30", "create 99 740 30"}) {  // the last isn't known
        stage->objects->clear();
        create_from(command);
        auto* target = nodes_of<FixedTargetEnemy>(stage->objects).at(0);
        EXPECT_EQ(target->position.x, 640);
        // The std::string makes this a comparison of the text rather than of two pointers.
        EXPECT_EQ(target->bursts_in, command == std::string("create 10 740 30"));
    }
}

// Recorded plays depend on the order and number of draws.
TEST_F(FixedObjects, DrawTheirChances) {
    auto* expected = create<MtRandom>();
    expected->seed(7);
    // y is drawn before x; swapping the two declarators would give each the other's draw.
    f32 y = expected->next_float(80, 400), x = expected->next_float(660, 720);
    create_from("seed 7 \n create 7");
    auto* enemy = nodes_of<HomingEnemy>(stage->objects).at(0);
    EXPECT_EQ(enemy->position.x, x);
    EXPECT_EQ(enemy->position.y, y);
    // Equal next numbers show that creating the enemy took two draws and no more.
    EXPECT_EQ(stage->random->next_u32(), expected->next_u32());

    // Starts the count afresh, so that the next call gives only the draws of create 8.
    draws();
    create_from("create 8 240");
    EXPECT_EQ(draws(), 1);
    auto launchers = nodes_of<ChildLauncherEnemy>(stage->objects);
    ASSERT_EQ(launchers.size(), 2);
    // The pair stands 48 above and below the given 240.
    EXPECT_EQ(launchers[0]->start.y, 192);
    EXPECT_EQ(launchers[1]->start.y, 288);
    // As an unsigned number a negative lead fails too. One draw serves both launchers.
    EXPECT_LT(u32(launchers[0]->frames_ahead), 120);
    EXPECT_EQ(launchers[0]->frames_ahead, launchers[1]->frames_ahead);
}

TEST_F(FixedObjects, FormRings) {
    create_from("create 11 4 -2 30");
    auto ring = nodes_of<MapBoundsEnemy>(stage->early_objects);
    ASSERT_EQ(ring.size(), 4);
    for (u32 i = 0; i < 4; ++i) {
        // Four members share the circle: 360 / 4 = 90 degrees apart.
        EXPECT_EQ(ring[i]->angle, 90 * f32(i));
        EXPECT_EQ(ring[i]->speed, -2);
        EXPECT_EQ(ring[i]->stay_frames, 30);
        EXPECT_EQ(ring[i]->scale.x, 1);
        EXPECT_EQ(ring[i]->scale.y, 1);
    }
    create_from("create 11 1 2 30");
    // The four of the first ring are still in the list, so the new one has index 4. A positive
    // speed mirrors it vertically.
    auto* other_way = nodes_of<MapBoundsEnemy>(stage->early_objects).at(4);
    EXPECT_EQ(other_way->scale.x, 1);
    EXPECT_EQ(other_way->scale.y, -1);
    stage->early_objects->clear();
    // A count that is zero, negative or far too large makes no ring at all, not a shortened one.
    for (const char* none : {"create 11 0 1 1", "create 11 -1 1 1", "create 11 2000000000 1 1"}) {
        create_from(none);
        EXPECT_TRUE(stage->early_objects->empty()) << none;
    }
}
