/*
 * Guards whole courses of play against small changes. Each test sets up a stage, lets it run for a
 * fixed number of frames through course() and compares the single number that comes back.
 */
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/eruption.h"
#include "tests/support/scripts.h"

namespace {

class Replays : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        stage->loop = 1;
        // The script's wait_scroll needs a map that moves.
        stage->map->speed = 1.5f;
        player->velocity = {0, 1};
    }
};

}  // namespace

// Each class keeps the course of its objects in its own test: see StageTest::course.
TEST_F(Replays, ItemsBulletsAndEruptionsTakeTheSameCourse) {
    game_params->falling_limit = 12;
    for (s32 i = 0; i < 12; ++i) {
        // The angles go round in steps of 30 degrees, 0 to 330, with both kinds in turn.
        stage->add_object(create<EnemyBullet>(stage, Vec2{440, 160}, i % 2, f32(i * 30), 3.0f));
        stage->add_object(create<DropItem>(stage, Vec2{f32(60 + 50 * i), f32(100 + 20 * i)}, i % 4, 1));
    }
    stage->add_object(create<Eruption>(stage, Vec2{560, 380}, 160, 0));
    EXPECT_EQ(course(300), 567859334u);
}

TEST_F(Replays, ScriptsTakeTheSameCourse) {
    // The seed comes first, so that later draws are the same in each run.
    stage->script = start_text(R"(
        seed 5
        model 0 0 5
        move 0 640 100 0
        move 0 100 300 200 2.5
        create 1 500 400 200
        wait_scroll 200
        loop 3
            create 2 800 20 60
            move_by 0 40 -20 30 -1.7
            wait 60
        end_loop
        end)");
    // The stage has to own the script for its frames to run it.
    stage->members->append(stage->script);
    EXPECT_EQ(course(600), 2512790012u);
    // Slot 0 is the object that the script's move commands name by their first number.
    Vec2 place = static_cast<DrawObject*>(stage->script->slots[0])->position;
    EXPECT_EQ(place.x, 219);
    EXPECT_EQ(place.y, 245);
}
