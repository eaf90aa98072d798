#include "guest/object_framework/eruption.h"
#include "guest/object_framework/falling_object.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <string>

namespace {

class Eruptions : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        game_params->falling_limit = 1000;
    }

    // The speeds of all that an eruption throws in so many frames.
    std::string throws(u8 reverse, u32 frames) {
        auto* eruption = create<Eruption>(stage, Vec2{300, 300}, 1000, reverse);
        std::string thrown;
        while (frames-- > 0) {
            eruption->update();
            for (auto* rock : nodes_of<FallingObject>(stage->objects)) {
                f32 up = rock->velocity.y * (reverse ? 1 : -1);
                thrown += std::to_string(rock->velocity.x) + "," + std::to_string(up) + " ";
            }
            stage->objects->clear();
        }
        eruption->destroy(1);
        return thrown;
    }

    FallingObject* throw_rock(Vec2 place, Vec2 velocity, s32 size) {
        auto* rock = create<FallingObject>(stage, place, velocity, 0, size, 1.0f);
        stage->add_object(rock);
        return rock;
    }
};

}  // namespace

TEST_F(Eruptions, AreAllAlikeAndTurnUpsideDown) {
    std::string first = throws(0, 100);
    EXPECT_GT(first.size(), 200u);
    u32 drawn = draws();
    EXPECT_EQ(throws(0, 100), first);
    EXPECT_EQ(draws(), drawn);
    EXPECT_EQ(throws(1, 100), first);
}

TEST_F(Eruptions, ThrowNoMoreThanMayFall) {
    game_params->falling_limit = 2;
    game_params->falling_limit_step = 3;
    stage->loop = 1;
    auto* eruption = create<Eruption>(stage, Vec2{300, 300}, 1000, 0);
    for (int i = 0; i < 200; ++i) eruption->update();
    EXPECT_EQ(falling_object_count, 5u);
    EXPECT_EQ(draws(), 10u);  // size and spin of each: none for those that stay
    stage->objects->clear();
    EXPECT_EQ(falling_object_count, 0u);
}

TEST_F(Eruptions, WindDownAfterTheirTimeOrEndAtTheLeft) {
    stage->map->speed = 1;
    struct {
        f32 x;
        s32 duration;
        u32 frames;
    } cases[] = {{600, 1, 60}, {600, 40, 99}, {-30, 40, 3}};
    for (auto& c : cases) {
        stage->add_object(create<Eruption>(stage, Vec2{c.x, 300}, c.duration, 0));
        u32 frames = 0;
        while (!nodes_of<Eruption>(stage->objects).empty()) run_frames(1), ++frames;
        EXPECT_EQ(frames, c.frames);
        stage->objects->clear();
    }
}

TEST_F(Eruptions, RocksRiseAndFallToTheGround) {
    for (s32 x = 0; x < 40; ++x) stage->map->cells[25 * 40 + x] = 1;
    FallingObject* rock = throw_rock({300, 380}, {1, -6}, 2);
    f32 highest = 480;
    u32 frames = 0;
    while (!stage->objects->empty() && ++frames < 500) {
        highest = std::min<f32>(highest, rock->position.y);
        run_frames(1);
    }
    EXPECT_NEAR(highest, 230, 4);
    EXPECT_NEAR(frames, 104, 3);
}

TEST_F(Eruptions, ARocksBoxesTurnWithIt) {
    struct {
        f32 angle;
        s32 width, height;
    } cases[] = {{0, 14, 14}, {90, 14, 14}, {45, 0, 19}, {30, 5, 19}};
    for (auto& c : cases) {
        FallingObject* rock = throw_rock({300, 100}, {}, 2);
        run_frames(1);
        rock->model->set_rotation(c.angle);
        run_frames(1);
        ASSERT_EQ(hit_list->count, 2u);
        const HitRecord &attack = hit_list->records[0], &target = hit_list->records[1];
        EXPECT_EQ(attack.box.right - attack.box.left, 2 * c.width) << c.angle;
        EXPECT_EQ(attack.box.bottom - attack.box.top, 2 * c.height) << c.angle;
        EXPECT_EQ(target.role, kTarget);
        EXPECT_GT(target.box.bottom, attack.box.bottom);
        stage->objects->clear();
    }
}

TEST_F(Eruptions, AShotRockShattersOnce) {
    FallingObject* rock = throw_rock({300, 100}, {}, 0);
    run_frames(2);
    rock->note_hit_strength(1);
    run_frames(5);
    EXPECT_EQ(stage->score, 50u);
    EXPECT_EQ(hit_list->count, 0u);
    EXPECT_FALSE(stage->objects->empty());
    run_frames(10);
    EXPECT_TRUE(stage->objects->empty());
}
