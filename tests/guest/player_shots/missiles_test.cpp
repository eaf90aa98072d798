/*
 * Launches missiles and bombs over a map made for each test and follows them to their end. SetUp()
 * sets the speeds and lays ground from 384 down; fill() adds walls and ceilings. The tests then
 * run frames and watch positions, the boxes in the hit list and the stage's object list, where an
 * object can remain after it has gone from sight.
 */
#include "guest/data/palette_manager.h"
#include "guest/player_shots/missile_blast.h"
#include "guest/player_shots/player_bomb.h"
#include "guest/player_shots/player_missile.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <cmath>
#include <string>

namespace {

class Missiles : public StageTest {
protected:
    static constexpr u8 kDown = 0, kUp = 1, kPlain = 0, kBursting = 1;

    void SetUp() override {
        StageTest::SetUp();
        player_side_file_static_init();
        palette_manager = create<PaletteManager>(0);
        game_params->missile_speed = 3;
        game_params->bomb_speed = 4;
        game_params->rotated_projectiles = 1;
        fill(0, 384, 640, 480);  // the ground
    }

    void fill(s32 left, s32 top, s32 right, s32 bottom) {
        // Edges are in pixels and cells are 16 wide, 40 to a row, so fill(480, 368, 640, 384)
        // marks columns 30 to 39 of row 23. Edges that are not multiples of 16 are rounded down.
        for (s32 y = top / 16; y < bottom / 16; ++y)
            for (s32 x = left / 16; x < right / 16; ++x) stage->map->cells[y * 40 + x] = 1;
    }

    PlayerMissile* launch(Vec2 place, u8 upwards, u8 bursts, u8 flight) {
        auto* missile = create<PlayerMissile>(stage, place, upwards, bursts, 0, flight);
        stage->add_object(missile);
        return missile;
    }

    // The boxes of those that attack.
    std::string boxes() {
        std::string sizes;
        for (u32 i = 0; i < hit_list->count; ++i)
            sizes += std::to_string(hit_list->records[i].box.right - hit_list->records[i].box.left) + " ";
        return sizes;
    }
};

}  // namespace

TEST_F(Missiles, RunAlongTheGroundUntilAWall) {
    fill(480, 368, 640, 384);
    PlayerMissile* missile = launch({100, 300}, kDown, kPlain, PlayerMissile::kAlongGround);
    run_frames(1);
    EXPECT_GT(missile->position.y, 300);
    run_frames(39);
    // The ground begins at 384, so the missile runs on the last line above it.
    EXPECT_EQ(std::floor(missile->position.y), 383);
    EXPECT_EQ(missile->velocity.x, 6);
    EXPECT_FALSE(missile->model->is_hidden());
    stage->effects->clear();
    while (!missile->model->is_hidden()) run_frames(1);
    EXPECT_GE(missile->position.x, 480);
    // The hidden missile stays in the list for seven more frames without a box and leaves in the
    // eighth, so it still takes up one of its firer's places.
    run_frames(7);
    EXPECT_FALSE(stage->objects->empty());  // its firer has to wait
    EXPECT_EQ(boxes(), "");
    run_frames(1);
    EXPECT_TRUE(stage->objects->empty());
}

TEST_F(Missiles, TheirTwinsGoUp) {
    fill(0, 0, 640, 96);
    PlayerMissile* missile = launch({100, 150}, kUp, kPlain, PlayerMissile::kAlongGround);
    run_frames(40);
    // The ceiling fills rows 0 to 5, which makes 96 the first free line below it.
    EXPECT_EQ(std::floor(missile->position.y), 96);
    PlayerMissile* dropping = launch({100, 240}, kUp, kPlain, PlayerMissile::kDropping);
    PlayerMissile* other = launch({100, 240}, kDown, kPlain, PlayerMissile::kDropping);
    run_frames(10);
    // Launched from the same place, the two must fall and rise by the same amount.
    EXPECT_EQ(dropping->position.y - 240, 240 - other->position.y);
    EXPECT_LT(dropping->position.y, 220);
}

TEST_F(Missiles, BurstIntoThreeBlasts) {
    PlayerMissile* missile = launch({100, 200}, kDown, kBursting, PlayerMissile::kAlongGround);
    run_frames(1);
    EXPECT_EQ(missile->kind, MissileKind::kBurstingMissile);
    // A reported hit makes it burst in the next frame, with no need to reach the ground.
    missile->set_hit(player, 0, {});
    run_frames(1);
    EXPECT_EQ(draws(), 6u);  // two for the spark, an angle, three distances
    std::string started;
    for (int frame = 0; !stage->objects->empty(); ++frame) {
        // Samples frames 5, 15 and 25. Each finds a single box 60 wide, so the blasts follow one
        // another and do not attack together.
        if (frame % 10 == 5) started += boxes() + "| ";
        run_frames(1);
    }
    EXPECT_EQ(started, "60 | 60 | 60 | ");
}

TEST_F(Missiles, BombsExplodeWhereTheyStrike) {
    auto* bomb = create<PlayerBomb>(stage, Vec2{100, 300}, 0);
    stage->add_object(bomb);
    run_frames(1);
    EXPECT_EQ(boxes(), "12 ");
    while (bomb->phase == PlayerBomb::kFalling) run_frames(1);
    EXPECT_GE(bomb->position.y, 384);
    f32 x = bomb->position.x;
    // The blast moves with the map: 5 frames at speed 2 carry it 10 to the left.
    stage->map->speed = 2;
    run_frames(5);
    EXPECT_EQ(boxes(), "80 ");
    EXPECT_EQ(bomb->position.x, x - 10);
    // Eleven frames after the strike the blast is over.
    run_frames(6);
    EXPECT_TRUE(stage->objects->empty());
}

TEST_F(Missiles, KeepTheirCourse) {
    launch({100, 300}, kDown, kPlain, PlayerMissile::kAlongGround);
    launch({100, 200}, kUp, kBursting, PlayerMissile::kAlongGround);
    launch({100, 250}, kDown, kPlain, PlayerMissile::kDropping);
    stage->add_object(create<PlayerBomb>(stage, Vec2{100, 300}, 1));
    fill(0, 0, 640, 64);
    // A wall on the right, besides the ceiling, gives the missiles something to strike on their
    // way.
    fill(480, 0, 640, 480);
    // One number stands for 200 frames of all four together, so a mismatch shows that something
    // changed but not which of them.
    EXPECT_EQ(course(200), 2382210460u);
}
