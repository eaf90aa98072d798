/*
 * Plays through the fight with a large enemy made of a body, segments and turrets. SetUp adds it
 * to a stage, with one made-up animation standing in for all 201. Tests wait with run_until for
 * the enemy to reach a state, since hits count only while a part is open, then take its layers off
 * with shoot and compare score and flags. The order matters: the outer segments go first, then the
 * middle one, then the body.
 */
#include "guest/stage_objects/assembly_enemy/assembly_large_enemy.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/stage_objects/assembly_enemy/assembly_block.h"
#include "guest/stage_objects/assembly_enemy/assembly_segment.h"
#include "guest/stage_objects/assembly_enemy/assembly_turret.h"
#include "guest/stage_play/texture_request_queue.h"
#include "runtime/core/log.h"
#include "tests/support/stage.h"

namespace {

class Assembly : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        stage->texture_requests->pause();
        call_address<void>(0x8005CFA0);  // the file's pictures
        animation_set = AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(201, body()));
        enemy = create<AssemblyLargeEnemy>(stage, Vec2{470, 240});
        stage->add_object(enemy, PlayStage::kEarly);
    }

    static AnimationFileMaker::Animation body() {
        AnimationFileMaker::Frame frame{5, {{.tag = 20}}};
        // The parts get their own tags, 10 to 15, and lie 6 apart to the left, so they can be told
        // from each other and from the part tagged 20.
        for (s16 i = 0; i < 6; ++i) frame.parts.push_back({.x = f32(-6 * i), .tag = s16(10 + i)});
        return {{frame, frame, frame}, true};
    }

    template<class F> bool run_until(F&& happened, u32 most = 3000) {
        // Asks before each frame, so no frame runs if it's true already. The limit makes a wait
        // that can't succeed end with false.
        for (u32 frame = 0; frame < most && !happened(); ++frame) run_frames(1);
        return happened();
    }
    bool wait_for_segments() {
        return run_until([&] { return enemy->segments[0]->open; });
    }

    // Until it has lost so many layers, or is lost itself.
    void shoot(AssemblyBody* body, s32 layers_left, const u8* lost = nullptr) {
        // With a flag given, only the flag counts and the number of layers is ignored. The limit
        // of 200 shots ends the loop if the body takes no harm.
        for (u32 shot = 0; shot < 200 && (lost ? !*lost : body->layers > layers_left); ++shot) {
            body->note_hit_strength(20);
            run_frames(7);
        }
    }

    AssemblyLargeEnemy* enemy;
};

}  // namespace

TEST_F(Assembly, FightsInCyclesAndLeaves) {
    EXPECT_EQ(stage->large_objects, 6u);
    EXPECT_EQ(course(3000), 2936451697u);
}

TEST_F(Assembly, OpensWhenItsSegmentsAreLost) {
    // The segment is still closed, so this hit must not cost it any of its 6 layers.
    enemy->segments[0]->note_hit_strength(100);
    ASSERT_TRUE(wait_for_segments());
    EXPECT_EQ(enemy->segments[0]->layers, 6);
    EXPECT_FALSE(enemy->segments[2]->open);
    EXPECT_FALSE(enemy->open);
    u32 score = stage->score;
    shoot(enemy->segments[0], 4);
    // From 6 to 4 is two layers, at 100 points each.
    EXPECT_EQ(stage->score, score + 200);
    // The middle segment, number 2, stays closed until these four are lost.
    for (u32 i : {0, 1, 3, 4}) shoot(enemy->segments[i], 0, &enemy->segments[i]->destroyed);
    EXPECT_EQ(enemy->segments_left, 1);
    ASSERT_TRUE(run_until([&] { return enemy->segments[2]->open; }));
    shoot(enemy->segments[2], 0, &enemy->segments[2]->destroyed);
    ASSERT_TRUE(run_until([&] { return enemy->open; }));
    score = stage->score;
    shoot(enemy, 0, &enemy->ending);
    EXPECT_EQ(stage->score, score + 200 + 5000);

    EXPECT_TRUE(run_until([&] { return stage->large_objects == 0; }));
    EXPECT_EQ(stage->map->speed, 1);
}

TEST_F(Assembly, ScrollsRoundAndRound) {
    ASSERT_TRUE(wait_for_segments());
    for (u32 frame = 0; frame < 2000; ++frame) {
        run_frames(1);
        for (AssemblySegment* segment : enemy->segments) {
            ASSERT_GE(segment->centre().y, -80);
            // The range is 640 high: the screen's 480 with 80 above and below, so a segment leaves
            // the screen fully before it comes back at the other side.
            ASSERT_LT(segment->centre().y, 560);
        }
    }
}

TEST_F(Assembly, SparesAClosePlayer) {
    ASSERT_TRUE(run_until([&] { return enemy->turrets[0]->firing; }));
    auto fires = [&](f32 from_distance) {
        // The distance is kept squared.
        game_params->hold_fire_distance = from_distance * from_distance;
        // Takes away the bullets fired before the change; the enemy itself goes on.
        stage->objects->clear();
        run_frames(150);
        return !nodes_of<EnemyBullet>(stage->objects).empty();
    };
    // 1000 is more than the 800 of the screen's diagonal, so a player anywhere on it counts as
    // close.
    EXPECT_FALSE(fires(1000));
    EXPECT_TRUE(fires(10));
}

// As another edition of the game could have it.
TEST_F(Assembly, AnUnknownPhaseEndsTheProgramWithAMessage) {
    // The statement runs in a process of its own, so the overwritten word doesn't reach the other
    // tests.
    EXPECT_EXIT(
        {
            *at<be_u32>(0x80240B30) = 0x80059F48;
            run_frames(10);
        },
        testing::ExitedWithCode(kNoFunction), "no function at 80059F48");
}
