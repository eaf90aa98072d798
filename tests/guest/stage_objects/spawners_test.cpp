/*
 * Runs two kinds of spawner in a stage and checks when children come, how many come, and what is
 * left once the spawner is destroyed. The add helpers hand every spawner the fixture's one
 * placement record, so a test sets its two parameters before it adds anything. Children are found
 * by counting their nodes in the stage's object list between frames, while the second kind of
 * spawner itself lives in the early list.
 */
#include "guest/display/model_instance.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/spawned_enemy_a.h"
#include "guest/stage_objects/spawned_enemy_b.h"
#include "guest/stage_objects/spawned_enemy_c.h"
#include "guest/stage_objects/spawner_enemy_a.h"
#include "guest/stage_objects/spawner_enemy_b.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

namespace {

class Spawners : public StageTest {
protected:
    PlacementRecord* record = nullptr;

    void SetUp() override {
        StageTest::SetUp();
        record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        record->param_a = 3, record->param_b = 4;
    }
    SpawnerEnemyA* add_hatch(const Vec2& place) {
        auto* spawner = create<SpawnerEnemyA>(stage, place, record);
        stage->add_object(spawner);
        return spawner;
    }
    SpawnerEnemyB* add_pot(const Vec2& place, u8 hangs) {
        auto* spawner = create<SpawnerEnemyB>(stage, place, hangs, record);
        stage->add_object(spawner, PlayStage::kEarly);
        return spawner;
    }
    // In which frames new ones come.
    template<class Child> std::vector<u32> births(u32 frames) {
        // Compares the node count before and after each frame, so the indices start from 0 at the
        // call. Children already present are not births, two in one frame give one entry, and a
        // birth stays hidden if another child leaves in that frame.
        std::vector<u32> births;
        std::size_t count = nodes_of<Child>(stage->objects).size();
        for (u32 frame = 0; frame < frames; ++frame) {
            run_frames(1);
            std::size_t now = nodes_of<Child>(stage->objects).size();
            if (now > count) births.push_back(frame);
            count = now;
        }
        return births;
    }
    void destroy(StageObject* spawner) {
        spawner->hit_points = 1;
        spawner->hit_strength = 1;
        run_frames(1);
    }
};

using Frames = std::vector<u32>;

}  // namespace

TEST_F(Spawners, TakeTheirCourse) {
    stage->map->speed = 0.5;
    add_hatch({400, 380});
    add_hatch({500, 100});
    add_pot({300, 380}, 0);
    add_pot({200, 100}, 1);
    EXPECT_EQ(course(700), 1496549925u);
    stage->stage = 4;
    // Both lists are emptied so that the run in stage 4 has only the new hatch in it.
    stage->objects->clear();
    stage->early_objects->clear();
    add_hatch({500, 380});
    EXPECT_EQ(course(500), 1403868357u);
}

TEST_F(Spawners, SendOutTheirChildrenOneByOne) {
    record->param_a = 3, record->param_b = 4;
    add_hatch({400, 380});
    EXPECT_EQ(births<SpawnedEnemyA>(300).size(), 3);
    Frames again = births<SpawnedEnemyA>(500);
    ASSERT_EQ(again.size(), 3);
    EXPECT_EQ(again[1] - again[0], 5);
    EXPECT_EQ(again[2] - again[1], 5);

    stage->objects->clear();
    add_pot({400, 100}, 1);
    EXPECT_EQ(births<SpawnedEnemyC>(200), Frames{});
    EXPECT_EQ(births<SpawnedEnemyC>(50).size(), 3);
}

TEST_F(Spawners, SendOutNobodyAsAWreck) {
    record->param_a = -1, record->param_b = 0;  // for ever
    auto* hatch = add_hatch({400, 380});
    auto* pot = add_pot({300, 380}, 0);
    run_frames(300);
    // Both must have sent out children while whole, or the empty birth lists further down would
    // prove nothing.
    EXPECT_GT(nodes_of<SpawnedEnemyA>(stage->objects).size(), 1);
    EXPECT_GT(nodes_of<SpawnedEnemyC>(stage->objects).size(), 1);
    destroy(hatch);
    destroy(pot);
    EXPECT_EQ(stage->score, 2000);
    EXPECT_EQ(births<SpawnedEnemyA>(300), Frames{});
    EXPECT_EQ(births<SpawnedEnemyC>(300), Frames{});
    EXPECT_TRUE(stage->effects->empty());

    // The pot's wreck is still in the way.
    EXPECT_EQ(stage->map->hit_test({300, 380}, 1), kSolidObject);
    // 200 frames at speed 4 scroll 800 units, more than the screen's 640, so both wrecks pass the
    // left edge and must leave their lists.
    stage->map->speed = 4;
    run_frames(200);
    EXPECT_TRUE(nodes_of<SpawnerEnemyA>(stage->objects).empty());
    EXPECT_TRUE(stage->early_objects->empty());
}

TEST_F(Spawners, HaveOneLid) {
    auto* pot = add_pot({400, 380}, 0);
    run_frames(1500);
    EXPECT_EQ(nodes_of<ModelInstance>(&pot->children).size(), 2);
}
