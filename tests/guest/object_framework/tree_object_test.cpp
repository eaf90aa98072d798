#include "guest/object_framework/tree_object.h"
#include "guest/stage_objects/chained_stage_object.h"
#include "guest/stage_objects/stage_script_target.h"
#include "tests/support/stage.h"

namespace {

class Options : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        head = create<TreeObject>(stage, Vec2{100, 200}, nullptr);
        player->option_chain = head;
        player->children.append(head);
        for (int i = 0; i < 2; ++i) head->build();
        for (TreeObject* option : chain(head)) options.push_back(option);
    }

    // A light that is on its way to an option.
    ChainedStageObject* send_light(TreeObject* target) {
        auto* light = create<ChainedStageObject>(&sender, stage, Vec2{400, 100}, 270.0f);
        stage->add_object(light);
        run_frames(1);
        light->start(target);
        return light;
    }

    TreeObject* head;
    std::vector<TreeObject*> options;
    StageScriptTarget& sender = *static_cast<StageScriptTarget*>(game_new(sizeof(StageScriptTarget)));
};

}  // namespace

TEST_F(Options, EachIsFifteenFramesBehindTheOneThatItFollows) {
    for (s32 frame = 1; frame <= 60; ++frame) {
        head->update_chain({f32(frame), 0});
        for (s32 i = 0; i < 3; ++i) {
            s32 seen = frame - 15 * (i + 1);
            EXPECT_EQ(options[i]->position.x, seen > 0 ? seen : 100) << frame << " " << i;
        }
    }
}

TEST_F(Options, AreCutOffWithAllThatFollow) {
    EXPECT_EQ(stage->rank_points, 3);
    EXPECT_EQ(head->chain_length(), 3);
    EXPECT_EQ(options[2]->parent(), options[1]);
    head->set_shots(ShotKind::kWave);
    EXPECT_EQ(options[2]->shot_list->type, ShotKind::kWave);

    head->detach_after();
    run_frames(1);
    EXPECT_EQ(head->chain_length(), 1);
    EXPECT_EQ(stage->rank_points, 1);
    EXPECT_EQ(options[0]->build()->parent(), head);
    head->finish_tree();
    player->option_chain = nullptr;
    run_frames(1);
    EXPECT_EQ(stage->rank_points, 0);
}

TEST_F(Options, FireOnceForEachRequest) {
    run_frames(1);
    head->request_fire();
    run_frames(2);
    for (TreeObject* option : options) EXPECT_EQ(option->shot_list->objects.size(), 1u);
}

TEST_F(Options, ALightTakesOneWithAllThatFollow) {
    ChainedStageObject* light = send_light(options[1]);
    u32 frames = 0;
    while (!sender.node_done && ++frames < 300) run_frames(1);
    EXPECT_GT(frames, 20u);
    EXPECT_LT(frames, 200u);
    EXPECT_TRUE(light->attachment);
    EXPECT_LT(length(light->position - Vec2{100, 200}), 16);
    run_frames(1);
    EXPECT_EQ(head->chain_length(), 1);

    sender.node_done = 0;
    send_light(head);
    for (frames = 0; !sender.node_done && frames < 300; ++frames) run_frames(1);
    EXPECT_FALSE(player->option_chain);
}

// Its sender waits for the answer, and nothing may read the option once it is gone.
TEST_F(Options, ALightWhoseOptionIsGoneReportsAndLeaves) {
    ChainedStageObject* light = send_light(options[2]);
    run_frames(10);
    EXPECT_FALSE(sender.node_done);
    head->detach_after();
    run_frames(1);
    EXPECT_TRUE(sender.node_done);
    EXPECT_FALSE(light->attachment);
    Vec2 before = light->position;
    run_frames(100);
    EXPECT_GT(length(light->position - before), 640);
}

TEST_F(Options, ALightCirclesUntilItIsToldToLeave) {
    auto* light = create<ChainedStageObject>(&sender, stage, Vec2{400, 240}, 0.0f);
    stage->add_object(light);
    run_frames(11);  // it appears
    EXPECT_EQ(draws(), 1u);
    u32 speeding_up = 0;
    while (light->phase == ChainedStageObject::kSpeedingUp) {
        run_frames(1);
        ++speeding_up;
        EXPECT_EQ(draws(), 1u);
    }
    EXPECT_EQ(speeding_up, 41u);  // to 4 by tenths, which don't add up to it
    run_frames(1);
    EXPECT_EQ(draws(), 2u);
    run_frames(600);
    EXPECT_LT(length(light->position - player->position), 500);

    light->set_command(1);
    run_frames(300);
    EXPECT_TRUE(stage->objects->empty());
}
