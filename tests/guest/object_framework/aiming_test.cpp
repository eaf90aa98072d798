#include "guest/object_framework/angles.h"
#include "guest/object_framework/death_shot_emitter.h"
#include "guest/object_framework/enemy_bullet.h"
#include "guest/object_framework/fire_timer.h"
#include "tests/support/stage.h"

#include <cmath>
#include <limits>
#include <string>

namespace {

class Aiming : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        game_params->hold_fire_distance = 50 * 50;
        game_params->aim_away_distance = 60 * 60;
        shooter = create<StageObject>(stage, Vec2{300, 240}, Vec2{});
    }

    std::vector<f32> shot_angles() {
        std::vector<f32> angles;
        for (auto* bullet : nodes_of<EnemyBullet>(stage->objects))
            angles.push_back(wrap_angle(angle_of(bullet->velocity)));
        stage->objects->clear();
        return angles;
    }

    StageObject* shooter;
};

constexpr f32 kInfinity = std::numeric_limits<f32>::infinity();

}  // namespace

TEST_F(Aiming, AnglesGrowClockwiseFromUp) {
    struct {
        Vec2 direction;
        f32 angle;
    } quarters[] = {{{0, -2}, 0}, {{2, 0}, 90}, {{0, 2}, 180}, {{-2, 0}, 270}};
    for (auto& [direction, angle] : quarters) {
        EXPECT_EQ(wrap_angle(angle_of(direction)), angle);
        Vec2 back = turned({0, -2}, angle);
        EXPECT_EQ(f32(back.x), direction.x);
        EXPECT_EQ(f32(back.y), direction.y);
    }
    EXPECT_NEAR(turned({0, -1}, 45).x, 0.7071068f, 1e-6);

    EXPECT_EQ(wrap_angle(360), 0);
    EXPECT_EQ(wrap_angle(-0.5f), 359.5f);
    EXPECT_EQ(wrap_angle(1090), 10);
    EXPECT_EQ(wrap_angle(kInfinity), kInfinity);
    EXPECT_EQ(wrap_angle(-kInfinity), -kInfinity);
}

// Each value differs in its last bits once a step is left out, merged with the next or done in double precision.
TEST_F(Aiming, EveryStepIsRounded) {
    EXPECT_EQ(angle_of({-8, -5}), -57.9946136f);
    EXPECT_EQ(angle_of({-7, 2}), 254.054581f);
    EXPECT_EQ(f32(turned({3, -4}, 134).x), 0.793383598f);
    EXPECT_EQ(f32(turned({3, -4}, 351).x), 2.33732963f);
}

TEST_F(Aiming, SteeringTurnsTheShortWayAndStopsOnTheDirection) {
    struct {
        f32 angle;
        Vec2 direction;
        f32 step, result;
        bool there;
    } cases[] = {
        {0, {10, 0}, 30, 30, false},   {80, {10, 0}, 30, 90, true},
        {0, {-10, 0}, 30, -30, false}, {89.5f, {3, 0}, 30, 89.5f, true},  // closer than a degree
        {0, {0, 5}, 10, -10, false},                                      // straight behind
        {45, {}, 100, -45, true},                                         // no direction at all counts as a right angle
    };
    for (auto& c : cases) {
        be_f32 angle = c.angle;
        EXPECT_EQ(steer_angle(shooter, angle, c.direction, c.step), c.there);
        EXPECT_NEAR(angle, c.result, 1e-4);
    }
    EXPECT_EQ(shooter->angle_to(player), 270);
}

// Rounded products above 1 have no angle. Old recordings were made with what came of it.
TEST_F(Aiming, OldRecordingsKeepTheirMissingAngles) {
    Vec2 long_direction{1.0000001f, 0};
    EXPECT_EQ(angle_between_directions(shooter, long_direction, {1, 0}), 0);
    stage->is_replay = 1;
    stage->recording_version = 0x10000;
    f32 missing = angle_between_directions(shooter, long_direction, {1, 0});
    EXPECT_NE(missing, missing);
}

TEST_F(Aiming, FireTimersCountToAChanceMoment) {
    FireTimer timer;
    timer.init(60, 0, 0);
    EXPECT_EQ(draws(), 1);
    timer.init(60, 10, 5);
    EXPECT_EQ(draws(), 2);
    EXPECT_GE(timer.countdown, 65);
    EXPECT_LT(timer.countdown, 75);

    timer.countdown = 60;
    timer.jitter = 0;
    u32 ticks = 1;
    while (!timer.tick(nullptr, 0)) ++ticks;
    EXPECT_EQ(ticks, 61);
    EXPECT_EQ(timer.countdown, 59);
    EXPECT_EQ(draws(), 1);

    timer.period = -1;
    timer.countdown = -100;
    EXPECT_FALSE(timer.tick(shooter, 0));
    EXPECT_EQ(timer.countdown, -100);
    EXPECT_TRUE(shot_angles().empty());
}

TEST_F(Aiming, ATimersShotGoesToThePlayerUnlessHeIsNear) {
    FireTimer timer{0, 0, 15};
    EXPECT_TRUE(timer.tick(shooter, 0));
    EXPECT_EQ(draws(), 2);
    std::vector<f32> angles = shot_angles();
    ASSERT_EQ(angles.size(), 1u);
    EXPECT_NEAR(angles[0], 270, 8);

    player->position.x = 250;
    timer = {0, 0, 15};
    EXPECT_TRUE(timer.tick(shooter, 0));
    EXPECT_EQ(draws(), 1);
    EXPECT_TRUE(shot_angles().empty());
}

TEST_F(Aiming, AFanOpensAroundThePlayerInLaterLoops) {
    explode_with_shots(shooter, {300, 240});
    EXPECT_TRUE(shot_angles().empty());
    stage->loop = 1;
    explode_with_shots(shooter, {300, 240});
    std::vector<f32> angles = shot_angles();
    ASSERT_EQ(angles.size(), 5u);
    for (int i = 0; i < 5; ++i) EXPECT_NEAR(angles[i], 270 + 15 * (i - 2), 3);
    EXPECT_EQ(draws(), 0);

    explode_with_shots(shooter, {130, 240});  // so close to the player that all shots turn away from him
    EXPECT_EQ(draws(), 5);
    angles = shot_angles();
    EXPECT_EQ(angles.size(), 5u);
    for (f32 angle : angles) EXPECT_LT(std::abs(angle - 90), 123);
    EXPECT_EQ(nodes_of<EffectObject>(stage->effects).size(), 3u);
}

TEST_F(Aiming, PartingShotsComeInIntervals) {
    struct {
        u32 loop;
        s32 interval;
        std::string frames;
    } cases[] = {{1, 8, "*"}, {3, 7, "*.......*.......*"}, {20, 0, "********************"}};
    for (auto& c : cases) {
        stage->loop = c.loop;
        auto* emitter = create<DeathShotEmitter>(stage, Vec2{300, 240}, 0);
        EXPECT_EQ(emitter->interval, c.interval);
        std::string frames;
        while (emitter->state == kRunning) {
            emitter->update();
            frames += shot_angles().empty() ? '.' : '*';
        }
        EXPECT_EQ(frames, c.frames);
        EXPECT_EQ(draws(), c.loop);
        emitter->destroy(1);
    }
}
