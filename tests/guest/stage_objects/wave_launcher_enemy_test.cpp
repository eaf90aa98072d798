/*
 * Tests an enemy that walks on floors, ceilings and walls and launches a missile when the player
 * is ahead of it. The ground angle tells which way its surface faces: 0 stands on a floor, 180
 * hangs from a ceiling, 90 and 270 cling to walls. The tests lay solid cells in the map, place
 * launchers on them and read positions, hit boxes and launched parts.
 */
#include "guest/stage_objects/wave_launcher_enemy.h"
#include "guest/object_framework/drop_item.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/launched_part.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

namespace {

class WaveLauncher : public StageTest {
protected:
    WaveLauncherEnemy* add_launcher(Vec2 place, f32 ground_angle, u16 flags = 0) {
        auto* record = static_cast<PlacementRecord*>(game_new(sizeof(PlacementRecord)));
        record->flags = flags;
        auto* launcher = create<WaveLauncherEnemy>(stage, place, record, ground_angle);
        stage->add_object(launcher);
        return launcher;
    }

    // Solid cells from the first to the last.
    void lay_ground(s32 left, s32 top, s32 right, s32 bottom) {
        // Both ends are included. Cells are 16 units wide and high with 40 to a row, so row 25
        // begins at y = 400, where the floor launchers stand.
        for (s32 y = top; y <= bottom; ++y)
            for (s32 x = left; x <= right; ++x) stage->map->cells[y * 40 + x] = 1;
    }
};

}  // namespace

TEST_F(WaveLauncher, TakesItsCourse) {
    lay_ground(0, 25, 39, 29);
    lay_ground(0, 0, 39, 2);
    stage->map->speed = 0.5f;
    player->velocity = {0, 1};
    for (f32 x : {80.0f, 300.0f, 500.0f}) {
        add_launcher({x, 400}, 0);
        add_launcher({x, 48}, 180);
    }
    EXPECT_EQ(course(600), 3455965126u);
}

TEST_F(WaveLauncher, StaysOnItsLedge) {
    // The ledge spans x from 240 to 400, but the wall in column 22 begins at 352, so the enemy has
    // to turn there before it gets to the right edge.
    lay_ground(15, 25, 24, 29);
    lay_ground(22, 20, 22, 24);
    stage->difficulty = kEasiestGame;  // it never launches
    WaveLauncherEnemy* launcher = add_launcher({300, 400}, 0);
    f32 leftmost = 640, rightmost = 0;
    for (s32 i = 0; i < 5000; ++i) {
        run_frames(1);
        leftmost = std::min<f32>(leftmost, launcher->position.x);
        rightmost = std::max<f32>(rightmost, launcher->position.x);
    }
    // It turns 8 units from the edge, at 248, and 16 from the wall, at 336. The tolerance allows
    // for its step.
    EXPECT_NEAR(leftmost, 240 + 8, 2.5f);        // the edge
    EXPECT_NEAR(rightmost, 22 * 16 - 16, 2.5f);  // the wall
    EXPECT_EQ(launcher->position.y, 400);
    EXPECT_TRUE(nodes_of<LaunchedPart>(stage->objects).empty());
}

// It stands on a wall to its left, or right, and the player is straight ahead of it, or behind the wall.
TEST_F(WaveLauncher, LaunchesWhenThePlayerIsAhead) {
    struct Case {
        f32 angle;
        Vec2 player;
        bool launches;
    };
    // Being ahead allows some sideways offset: 10 units still bring a launch, 30 do not.
    for (Case c : {Case{90, {500, 240}, true},
                   {90, {100, 240}, false},
                   {270, {100, 250}, true},
                   {0, {300, 100}, true},
                   {180, {310, 400}, true},
                   {0, {330, 100}, false}}) {
        player->position = c.player;
        WaveLauncherEnemy* launcher = add_launcher({300, 240}, c.angle);
        LaunchedPart* missile = nullptr;
        for (s32 frame = 0; frame < 20 && !missile; ++frame) {
            run_frames(1);
            auto missiles = nodes_of<LaunchedPart>(stage->objects);
            if (!missiles.empty()) missile = missiles[0];
        }
        EXPECT_EQ(missile != nullptr, c.launches) << c.angle;
        if (missile) {
            Vec2 way = c.player - launcher->position;
            // At a speed of 5 this lets the missile stray about 25 degrees from the line to the
            // player.
            EXPECT_GT(dot(missile->velocity, way), 0.9f * 5 * length(way));
            // The missile has already made one step when it is first seen, so taking that step
            // back must give the launcher's centre exactly.
            EXPECT_EQ(length(missile->position - missile->velocity - launcher->centre()), 0);
        }
        stage->objects->clear();
    }
}

TEST_F(WaveLauncher, OneHitDestroysIt) {
    struct Case {
        f32 angle;
        Rect box;
    };
    // The box is 32 units along the ground and 24 away from it, turned with the angle. Two records
    // carry the same box.
    for (Case c : {Case{0, {284, 216, 316, 240}},
                   {90, {300, 224, 324, 256}},
                   {180, {284, 240, 316, 264}},
                   {270, {276, 224, 300, 256}}}) {
        WaveLauncherEnemy* launcher = add_launcher({300, 240}, c.angle, 0x100);
        run_frames(1);
        ASSERT_EQ(hit_list->count, 2u);
        for (u32 i : {0, 1}) EXPECT_EQ(std::memcmp(&hit_list->records[i].box, &c.box, sizeof(Rect)), 0) << c.angle;
        launcher->note_hit_strength(0.1f);
        run_frames(1);
        EXPECT_EQ(nodes_of<DropItem>(stage->objects).size(), 1u);
        EXPECT_TRUE(nodes_of<WaveLauncherEnemy>(stage->objects).empty());
        stage->objects->clear();
    }
    // Four launchers at 300 points each.
    EXPECT_EQ(stage->score, 1200u);
}

TEST_F(WaveLauncher, ItsMissilesEndAtTheGround) {
    lay_ground(0, 5, 39, 5);
    alignas(32) auto* colours = static_cast<be_u16*>(game_new(512));
    struct Case {
        const be_u16* colours;
        f32 end;  // the last place seen
    };
    // With colours the missile stops at the ground: row 5 ends at y = 96, so 100 is the last place
    // before the step to 95. Without them it flies through and leaves at the top.
    for (Case c : {Case{colours, 100}, {nullptr, -30}}) {
        auto* missile = create<LaunchedPart>(stage, Vec2{300, 200}, Vec2{0, -5}, c.colours);
        stage->add_object(missile);
        run_frames(1);
        EXPECT_EQ(missile->direction, 8);
        f32 last = 0;
        while (!stage->objects->empty()) {
            // Read before the frame runs, because the missile may be gone after it.
            last = missile->position.y;
            run_frames(1);
        }
        EXPECT_EQ(last, c.end);
    }
}
