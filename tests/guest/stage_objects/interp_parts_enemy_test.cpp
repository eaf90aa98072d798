/*
 * Runs a many-plated enemy, its beams, its children and its final show through a test stage, frame
 * by frame. Tests hurt the enemy by noting a hit strength or set its phase by hand, then read the
 * outcome from the score, the hit list and the stage's lists. The animation set has to be loaded
 * before an enemy is created. An enemy has gone once the early list is empty, and the stage's
 * count of large objects must then be back at zero.
 */
#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_objects/display_cluster.h"
#include "guest/stage_objects/parts_enemy/interp_parts_child.h"
#include "guest/stage_objects/parts_enemy/part_model.h"
#include "guest/stage_objects/parts_enemy/parts_body_model.h"
#include "guest/stage_play/texture_request_queue.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/stage.h"

#include <cmath>
#include <string>

namespace {

class PartsEnemy : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        stage->texture_requests->pause();
        call_address<void>(0x80018B60);  // the file's pictures
        // 201 copies of one animation, so that each number from 0 to 200 finds the same core and
        // plates.
        animation_set = AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(201, body()));
    }

    // Each animation shows what the body's do: a core and four plates.
    static AnimationFileMaker::Animation body() {
        AnimationFileMaker::Frame frame{10, {{.tag = 20}}};
        // The plates carry tags 10 to 13 and lie at x -20, -25, -30 and -35, each 5 further out
        // than the last. The core has tag 20.
        for (s16 i = 0; i < 4; ++i) frame.parts.push_back({.x = f32(-20 - 5 * i), .tag = s16(10 + i)});
        return {{frame, frame}, true};
    }

    InterpPartsEnemy* add_enemy(bool comes_back) {
        auto* enemy = create<InterpPartsEnemy>(stage, Vec2{}, comes_back);
        stage->add_object(enemy, PlayStage::kEarly);
        return enemy;
    }

    // An enemy whose hatch has just opened.
    InterpPartsEnemy* add_open_enemy(bool comes_back) {
        // Frames run until the shield drops, so the enemy that is returned can be hurt at once.
        InterpPartsEnemy* enemy = add_enemy(comes_back);
        while (enemy->shielded) run_frames(1);
        return enemy;
    }

    // Strength is given in the enemy's own points: after scaling by the stage's factor, a hit of 5
    // takes hit_points from 30 to 25. The six frames let the hit take effect before a test looks.
    void hit(InterpPartsEnemy* enemy, f32 strength) {
        enemy->note_hit_strength(strength * hit_point_factor(stage));
        run_frames(6);
    }

    // Returns the limit itself if something is still in the early list by then, so a caller that
    // wants proof of the end must ask for less than the limit.
    u32 frames_until_gone(u32 limit) {
        u32 frames = 0;
        while (!stage->early_objects->empty() && frames < limit) run_frames(1), ++frames;
        return frames;
    }
};

}  // namespace

TEST_F(PartsEnemy, FightsWithdrawsReturnsAndLeaves) {
    add_enemy(true);
    // One number stands for the run of 7200 frames. A mismatch tells that something changed, not
    // where.
    EXPECT_EQ(course(7200), 1106289100u);
    EXPECT_TRUE(stage->early_objects->empty());
    EXPECT_EQ(stage->large_objects, 0u);
}

TEST_F(PartsEnemy, CanOnlyBeHurtWhileItsHatchIsOpen) {
    InterpPartsEnemy* enemy = add_enemy(false);
    run_frames(10);
    // After ten frames the hatch is still closed, and the same strength that takes 5 points below
    // takes none here.
    hit(enemy, 5);
    EXPECT_EQ(enemy->hit_points, 30);
    while (enemy->shielded) run_frames(1);
    hit(enemy, 5);
    EXPECT_EQ(enemy->hit_points, 25);
}

TEST_F(PartsEnemy, LosesItsPlatesFromTheOutside) {
    InterpPartsEnemy* enemy = add_open_enemy(false);
    struct Case {
        f32 strength;
        u32 score;
        s32 mouth;  // how far to the left it can be hit
    };
    // From 30 points the hits leave 25, 24.5, 15, 14 and 9. Exactly 25 or 15 does not yet cost the
    // next plate, while 24.5 and 14 do. Each lost plate gives 100 points and moves the left edge
    // of the box 10 nearer to the middle, from 78 down to 38.
    for (Case c : {Case{5, 0, 78}, {0.5f, 100, 68}, {9.5f, 200, 58}, {1, 300, 48}, {5, 400, 38}}) {
        hit(enemy, c.strength);
        EXPECT_EQ(stage->score, c.score) << c.strength;
        EXPECT_EQ(floored(enemy->position).x - hit_list->records[0].box.left, c.mouth) << c.strength;
    }
    // The last 9 points go: 5000 for the enemy on top of 400 for its plates.
    hit(enemy, 9);
    EXPECT_EQ(stage->score, 5400u);
    EXPECT_GT(frames_until_gone(2000), 450u);  // it ends with a show
    EXPECT_EQ(stage->large_objects, 0u);
}

TEST_F(PartsEnemy, PlatesLostAtOnceAllCount) {
    InterpPartsEnemy* enemy = add_open_enemy(false);
    stage->loop = 1;
    // One hit takes all 30 points, and the plates must still be counted singly: 4 * 100 + 5000.
    hit(enemy, 30);
    EXPECT_EQ(stage->score, 5400u);
    stage->is_replay = 1;
    // In a replay with this recording version the second enemy adds only its 5000, so 5400 becomes
    // 10400. Old recordings depend on this to keep their scores.
    stage->recording_version = 0x10000;
    enemy = add_open_enemy(false);
    hit(enemy, 30);
    EXPECT_EQ(stage->score, 10400u);  // plates gave no points in the first version
}

TEST_F(PartsEnemy, OneThatComesBackIsRestored) {
    InterpPartsEnemy* enemy = add_open_enemy(true);
    hit(enemy, 30);
    // Only the four plates count here. The 5000 are held back because this enemy will return.
    EXPECT_EQ(stage->score, 400u);
    u32 frames = 0, boxless = 0;
    f32 leftmost = 640;
    while (enemy->hit_points < 30 && ++frames < 3000) {
        // It is shot at in each frame of its retreat. None of this may count, or its hit points
        // could not get back to 30 and the score below would differ.
        enemy->note_hit_strength(100);
        run_frames(1);
        leftmost = std::min<f32>(leftmost, enemy->position.x);
        // Counts the frames with nothing at all in the hit list, when the enemy can neither be hit
        // nor do harm.
        boxless += hit_list->count == 0;
    }
    EXPECT_LT(frames, 1500u);
    EXPECT_GT(boxless, 300u);
    EXPECT_LT(leftmost, -160);
    while (enemy->shielded) run_frames(1);
    run_frames(2);
    hit(enemy, 30);
    EXPECT_LT(frames_until_gone(2000), 2000u);
    // The restored enemy has its plates again: 400 from the first round, then 400 and 5000.
    EXPECT_EQ(stage->score, 5800u);
}

TEST_F(PartsEnemy, ABeamGathersBurnsAndThinsOut) {
    InterpPartsEnemy* enemy = add_enemy(false);
    run_frames(2);
    enemy->phase = -1;  // none: it does nothing
    auto* beam = create<PartModel>(enemy, Vec2{-40, 10.5f}, 60, 90);
    enemy->beams->append(beam);
    enemy->position = {400, 200};
    // Without its tweens the enemy stays where the line above put it, so the box of the beam can
    // be checked against fixed numbers.
    enemy->tweens->clear();
    // One character for each frame: '=' where the beam has a box, '.' where it has none.
    std::string phases;
    while (!enemy->beams->empty()) {
        run_frames(1);
        char phase = '.';
        for (const HitRecord& record : each<HitRecord>(hit_list->records, hit_list->count)) {
            if (record.object != beam) continue;
            phase = '=';
            EXPECT_EQ(record.role, kAttack);
            // The beam starts at x 400 - 40 = 360 and reaches 640 to the left, to -280. Its box is
            // 16 high about y 210, which is 200 + 10.5 rounded down.
            EXPECT_EQ(record.box.left, 400 - 40 - 320 - 320);
            EXPECT_EQ(record.box.top, 202);
            EXPECT_EQ(record.box.bottom, 218);
        }
        phases += phase;
    }
    // 81 frames pass without a box, and from the first frame with one to the last it is 122
    // frames, both counted.
    EXPECT_EQ(phases.find('='), 81u);
    EXPECT_EQ(phases.rfind('=') - phases.find('='), 121u);
}

TEST_F(PartsEnemy, ChildrenDriftUntilTheyStrike) {
    stage->rank_points = 20;
    auto* child = create<InterpPartsChild>(stage, Vec2{300, 240.5f}, 0, 0);
    auto* small = create<InterpPartsChild>(stage, Vec2{400, 100}, 0, 1);
    stage->add_object(child);
    stage->add_object(small);
    // This hit must do nothing: two frames later both children are still in the hit list, and only
    // as attackers.
    child->note_hit_strength(10);
    run_frames(2);
    EXPECT_EQ(child->position.x, 296);
    ASSERT_EQ(hit_list->count, 2u);
    for (u32 i : {0, 1}) EXPECT_EQ(hit_list->records[i].role, kAttack);
    EXPECT_EQ(hit_list->records[0].box.right - hit_list->records[0].box.left, 32);
    EXPECT_EQ(hit_list->records[1].box.right - hit_list->records[1].box.left, 24);
    // Striking the player ends a child in the next frame. The small one strikes nobody and has
    // gone after 120 more.
    child->set_hit(player, 0, {});
    run_frames(1);
    EXPECT_EQ(nodes_of<InterpPartsChild>(stage->objects).size(), 1u);
    run_frames(120);
    EXPECT_TRUE(stage->objects->empty());
}

TEST_F(PartsEnemy, FansSpreadFromBothWings) {
    InterpPartsEnemy* enemy = add_enemy(false);
    enemy->position = {400, 240};
    enemy->spawn_fans(20);
    std::string ways;
    for (auto* child : nodes_of<InterpPartsChild>(stage->objects)) {
        EXPECT_NEAR(length(child->velocity), 4, 1e-5);
        // Both components are negated, so that 0 degrees is straight to the left and positive
        // angles point up the screen, where y gets smaller.
        f32 up = degrees(std::atan2(-child->velocity.y, -child->velocity.x));
        ways += std::to_string(std::lround(up)) + (child->position.y < 240 ? "^ " : "v ");
        EXPECT_FALSE(child->small);
    }
    // Each wing sends four children 16 degrees apart. For the 20 asked for, the upper fan centres
    // on 28 and the lower on 12, 8 to either side.
    EXPECT_EQ(ways, "52^ 36^ 20^ 4^ -12v 4v 20v 36v ");
}

// The sample's table goes on with beams.
TEST_F(PartsEnemy, CanPauseAfterTheSpiral) {
    // Changes the table in guest memory before the enemy is created. With it, phase 18 is followed
    // by 11, 8 and 9.
    at<be_u32>(0x8023CF90)[18] = 0x80014A5C;
    InterpPartsEnemy* enemy = add_enemy(false);
    run_frames(2);
    enemy->phase = InterpPartsEnemy::kBeams;
    enemy->timer = 70;
    std::string phases;
    // A phase is written down only in the frame in which it changes. As last starts at 0, the
    // first one is always written, and 9 is still added before the loop ends.
    for (s32 last = 0; enemy->phase != 9; last = enemy->phase) {
        run_frames(1);
        if (enemy->phase != last) phases += std::to_string(enemy->phase) + " ";
    }
    EXPECT_EQ(phases, "16 17 18 11 8 9 ");
}

// Recorded plays go on after the end of the enemy.
TEST_F(PartsEnemy, TheEndDrawsItsChances) {
    // draws() tells how many random numbers were taken since it was last called, so a call whose
    // result is dropped starts a new count.
    draws();
    LockedList* show = build_display_cluster(player, {320, 240});
    EXPECT_EQ(draws(), 40u);
    u32 frames = 0, explosions = 0;
    for (; show->state == kRunning; ++frames) {
        draw_buffer_single->reset();
        show->tick();
        u32 puffs = u32(nodes_of<ModelInstance>(stage->effects).size());
        explosions += puffs;
        // Emptied after each tick, so that puffs holds only the explosions of this one frame.
        stage->effects->clear();
        u32 chances = draws();
        // For 172 frames the show takes 3 numbers and 2 more for each explosion, then none until
        // it ends at 500. A different number of draws would shift the chances of everything after
        // it in a recorded play.
        EXPECT_EQ(chances, frames < 172 ? 3 + 2 * puffs : 0) << frames;
    }
    EXPECT_EQ(frames, 500u);
    EXPECT_NEAR(explosions, 172 / 2, 25);
    show->destroy(1);

    InterpPartsEnemy* enemy = add_enemy(false);
    run_frames(1);
    draws();
    enemy->actions.append(enemy->build_end_sequence());
    // Building the whole end takes 40 numbers, as many as the show alone above, and 68 pairs: 176
    // in all.
    EXPECT_EQ(draws(), 40u + 2 * 68);
}
