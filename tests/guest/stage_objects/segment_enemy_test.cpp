/*
 * Tests a large enemy with two arms, two struts and a strip of ground above and below, along with
 * its pods and debris. The arms catch a strip, jolt it and send waves along it, and the struts
 * hold on to fixed places while the body moves. Most tests let the enemy settle for some hundred
 * frames and then set an arm's phase or a position by hand. Ground records, hit points, waves and
 * the map's speed show the result.
 */
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_objects/segment_enemy/debris_piece.h"
#include "guest/stage_objects/segment_enemy/segment_array.h"
#include "guest/stage_objects/segment_enemy/segment_enemy_model.h"
#include "guest/stage_objects/segment_enemy/segment_images.h"
#include "guest/stage_objects/segment_enemy/segment_large_enemy.h"
#include "guest/stage_objects/segment_enemy/segment_pod.h"
#include "guest/stage_objects/segment_enemy/surface_strip.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <cmath>

namespace {

class SegmentEnemy : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        call_address<void>(0x80051520);  // the file's pictures
        // Tags 10 and 11 are the parts that the model turns by the two strut angles.
        AnimationFileMaker::Frame frame{10, {{}, {.tag = 10}, {.tag = 11}}};
        animation_set =
            AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(201, {{frame, frame}, true}));
        // Differs from the 0 while the enemy is there and the 1 after it has gone, so both changes
        // can be seen.
        stage->map->speed = 2;
    }
    SegmentLargeEnemy* add_enemy() {
        auto* enemy = create<SegmentLargeEnemy>(stage, Vec2{720, 240});
        stage->add_object(enemy, PlayStage::kEarly);
        return enemy;
    }
    SurfaceStrip* add_strip(u8 is_upper) {
        auto* strip = create<SurfaceStrip>(stage, is_upper);
        stage->add_object(strip, PlayStage::kEarly);
        // Gives the strip 90 frames by itself before a test disturbs it.
        run_frames(90);
        return strip;
    }
};

}  // namespace

TEST_F(SegmentEnemy, TakesItsCourseUntilItsTimeIsOver) {
    add_enemy();
    // After 5399 frames the enemy is still there and the map stands still. Within 900 more it
    // leaves by itself, the map moves again and no points are given.
    EXPECT_EQ(course(5399), 1582990351u);
    EXPECT_EQ(nodes_of<SegmentLargeEnemy>(stage->early_objects).size(), 1u);
    EXPECT_EQ(stage->map->speed, 0);
    EXPECT_EQ(course(900), 255096003u);
    EXPECT_TRUE(stage->early_objects->empty());
    EXPECT_EQ(stage->map->speed, 1);
    EXPECT_EQ(stage->score, 0u);
}

TEST_F(SegmentEnemy, CanOnlyBeHurtWhileItsCoreIsOpen) {
    SegmentLargeEnemy* enemy = add_enemy();
    run_frames(1);
    f32 hit_points = enemy->hit_points;
    EXPECT_EQ(hit_points, 30 * hit_point_factor(stage));
    enemy->note_hit_strength(5);
    run_frames(1);
    // While the core is closed the hit is dropped, not saved up for later.
    EXPECT_EQ(enemy->hit_points, hit_points);
    while (enemy->is_closed()) run_frames(1);
    enemy->note_hit_strength(5);
    run_frames(6);
    EXPECT_EQ(enemy->hit_points, hit_points - 5);
    // The glow grows as the hit points fall. With a factor of 1, 25 of 30 are left: 255 - 212 =
    // 43.
    EXPECT_EQ(enemy->hatch_glow->colour.alpha, 255 - s32(255 * (hit_points - 5) / hit_points));
    // More than is left, so this hit is sure to end it.
    enemy->note_hit_strength(hit_points);
    run_frames(1);
    EXPECT_EQ(stage->score, 5000u);
    run_frames(900);
    EXPECT_TRUE(stage->early_objects->empty());
    EXPECT_EQ(stage->map->speed, 1);
}

// The arms find the ground of the same frame, and keep their own apart from it.
TEST_F(SegmentEnemy, AllItsGroundIsThereInItsOrder) {
    SegmentLargeEnemy* enemy = add_enemy();
    ground_list->clear();
    run_frames(300);
    std::vector<u32> counts;
    for (const HitRecord24& record : each<HitRecord24>(ground_list->records, ground_list->count)) {
        // Counts runs of records: those with flags 2 go into the first, third and later odd
        // groups, the others between them. A record that doesn't fit the current group opens the
        // next, so ground in the wrong order gives more than three groups.
        if (counts.empty() || (record.flags == 2) != (counts.size() % 2 != 0)) counts.push_back(0);
        ++counts.back();
    }
    // The head is the last segment of an arm and always counts with two boxes, so the loop leaves
    // it out and adds only the segments that are out.
    s32 segments = 2 * 2;  // two boxes for each head
    for (SegmentArray* arm : enemy->arms)
        for (s32 i = 0; i < arm->segment_count - 1; ++i) segments += arm->segments[i].is_out;
    EXPECT_EQ(counts, (std::vector<u32>{160, u32(segments), 21}));
}

TEST_F(SegmentEnemy, AnArmThatMeetsAStripDigsInAndStrikesIt) {
    SegmentLargeEnemy* enemy = add_enemy();
    run_frames(420);
    SegmentArray* arm = enemy->arms[1];
    SurfaceStrip* strip = enemy->strips[1];
    // With no frames left to wait, the arm starts its wind-up at once instead of when its own
    // timing would have it.
    arm->wait_frames = 0;
    arm->phase = SegmentArray::kWindUp;
    u32 frames = 0;
    while (!strip->is_jolting() && ++frames < 600) run_frames(1);
    ASSERT_LT(frames, 600u);
    EXPECT_EQ(arm->phase, SegmentArray::kDigIn);
    // From the dig-in until the strike the enemy does not count as clear.
    EXPECT_FALSE(enemy->parts_both_clear());
    EXPECT_EQ(strip->waves.size(), 2u);
    // The first pair of waves has died down after 60 frames, so the two found after the next 62
    // can only come from the strike.
    run_frames(60);
    EXPECT_TRUE(strip->waves.empty());
    draws();
    run_frames(62);
    EXPECT_EQ(strip->waves.size(), 2u);
    EXPECT_TRUE(enemy->parts_both_clear());
    EXPECT_EQ(arm->phase, SegmentArray::kSwayAgain);
}

// Where the point of the contact and that of the strike lie on different sides of the middle.
TEST_F(SegmentEnemy, AnArmStrikesTheStripThatItCaught) {
    SegmentLargeEnemy* enemy = add_enemy();
    run_frames(420);
    SegmentArray* arm = enemy->arms[0];
    // Sets up by hand what a contact leaves behind: a jolting strip, the arm's hold on it, the
    // target and the phase. 122 frames are as long as the test above gives from dig-in to strike.
    enemy->strips[0]->start_short_jolt(300);
    arm->caught_strip = enemy->strips[0];
    arm->target = {300, 250};
    arm->wait_frames = 0;
    arm->phase = SegmentArray::kDigIn;
    run_frames(122);
    EXPECT_TRUE(enemy->parts_both_clear());
}

TEST_F(SegmentEnemy, WavesRunAlongAStripAndSink) {
    for (u8 is_upper : {1, 0}) {
        SurfaceStrip* strip = add_strip(is_upper);
        strip->spawn_waves(320);
        run_frames(1);
        // A column of the profile is 8 wide, so x 320 is column 40.
        EXPECT_EQ(strip->profile[40], 0);  // no height yet
        run_frames(12);
        EXPECT_EQ(strip->profile[40], is_upper ? 96 : -96);  // two waves, half as high as they will be
        run_frames(20);
        // The two waves have run apart: the middle is flat again, and columns 20 and 60, equally
        // far from it, must match.
        EXPECT_EQ(strip->profile[40], 0);
        EXPECT_EQ(strip->profile[20], strip->profile[60]);
        EXPECT_GT(std::abs(strip->profile[20]), 50);
        run_frames(60);
        EXPECT_TRUE(strip->waves.empty());
    }
}

TEST_F(SegmentEnemy, JoltsMoveAStripAndBack) {
    SurfaceStrip* strip = add_strip(0);
    strip->start_short_jolt(320);
    std::string places;
    for (s32 i = 0; i < 7; ++i) run_frames(1), places += std::to_string(std::lround(strip->shift)) + " ";
    // A short jolt pushes the strip 4 down and is over by the fifth frame. The long one below
    // lifts it by 32 and takes about 52.
    EXPECT_EQ(places, "2 4 4 3 0 0 0 ");
    strip->start_long_jolt();
    run_frames(31);
    EXPECT_EQ(strip->shift, -32);
    run_frames(21);
    EXPECT_EQ(strip->shift, 0);
}

// The struts hold on to two places while the body moves, however far up or down it starts.
TEST_F(SegmentEnemy, StrutsReachForTheirPlaces) {
    SegmentLargeEnemy* enemy = add_enemy();
    run_frames(1);
    for (f32 y : {200.0f, 240.0f, 280.0f, -500.0f, 900.0f}) {
        enemy->position.y = y;
        run_frames(1);
        const HitRecord24* end = ground_list->records + ground_list->count - 1;  // of the lower strut
        // Within the screen the strut's end must stay at y 360 wherever the body is. From -500 or
        // 900 it cannot reach, and the strut points straight up or down.
        if (y > 0 && y < 480) EXPECT_NEAR((end->box.top + end->box.bottom) / 2, 240 + 96 + 24, 2) << y;
        else EXPECT_NEAR(std::abs(enemy->strut_angles[1]), 90, 0.01) << y;
        ground_list->clear();
    }
}

TEST_F(SegmentEnemy, TheModelTurnsStrutsAboutTheirRoots) {
    SegmentLargeEnemy* enemy = add_enemy();
    run_frames(1);
    enemy->strut_angles[0] = 10;
    enemy->strut_angles[1] = 20;
    struct Case {
        s32 tag;
        f32 rotation, x;
    };
    // Tag 9 comes before the struts and passes unchanged. Tags 10 and 11 take their strut's angle
    // in place of the 5 and move by 64, which is 32 at scale 2.
    for (Case c : {Case{9, 5, 100}, {10, 10, 164}, {11, 20, 164}, {12, 0, 164}}) {
        OnGuestStack<DrawCommand> command;
        command->position = {100, 100};
        command->pivot = {44, 12};
        command->scale = {2, 2};
        command->rotation = 5;
        enemy->body->call<TrailingModel::vt::change_part>(command.get(), c.tag);
        EXPECT_EQ(command->rotation, c.rotation) << c.tag;
        EXPECT_EQ(command->position.x, c.x) << c.tag;
        EXPECT_EQ(command->position.y, 100) << c.tag;
    }
}

TEST_F(SegmentEnemy, PodsDriftToTheLeftAndBurst) {
    auto* pod = create<SegmentPod>(stage, Vec2{500, 240}, Vec2{-1, 1});
    stage->add_object(pod);
    run_frames(60);
    // From (-1, 1) the pod turns to a level flight at 2 to the left.
    EXPECT_EQ(pod->velocity.x, -2);
    EXPECT_EQ(pod->velocity.y, 0);
    pod->note_hit_strength(1);
    draws();
    run_frames(1);
    // The burst takes exactly one random number for its three bullets. Another count would shift
    // all later chances.
    EXPECT_EQ(draws(), 1u);
    EXPECT_EQ(stage->score, 100u);
    EXPECT_EQ(nodes_of<EnemyBullet>(stage->objects).size(), 3u);
    EXPECT_TRUE(nodes_of<SegmentPod>(stage->objects).empty());
}

TEST_F(SegmentEnemy, DebrisIsTheSameEachTimeAndLeavesTheGamesChancesAlone) {
    LockedList* bursts[] = {make_parallel_list(1), make_parallel_list(1)};
    draws();
    for (LockedList* burst : bursts) scatter_debris(burst);
    // The debris must not touch the game's random numbers, and so two bursts come out alike, down
    // to the bytes of their images.
    EXPECT_EQ(draws(), 0u);
    auto first = nodes_of<DebrisPiece>(bursts[0]), second = nodes_of<DebrisPiece>(bursts[1]);
    ASSERT_EQ(first.size(), 57u);
    for (std::size_t i = 0; i < first.size(); ++i) {
        EXPECT_EQ(std::memcmp(&first[i]->image, &second[i]->image, sizeof(DrawCommand)), 0);
        EXPECT_EQ(first[i]->velocity.x, second[i]->velocity.x);
    }
    u32 frames = 0;
    while (bursts[0]->state == kRunning && ++frames < 1000) {
        draw_buffer_single->reset();
        bursts[0]->tick();
    }
    EXPECT_LT(frames, 1000u);
}
