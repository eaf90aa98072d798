/*
 * Follows a target through its fight: it stops the stage, sends out ten lights, can be harmed for
 * a while, then goes into its finale and lets the stage scroll on. The tests recognise a phase by
 * comparing the target's state function with member pointers held at fixed guest addresses. The
 * finale is reached by damage, which scores, or by waiting, which does not.
 */
#include "guest/stage_objects/stage_script_target.h"
#include "guest/app/video_system.h"
#include "guest/data/palette_manager.h"
#include "guest/object_framework/tree_object.h"
#include "guest/stage_objects/chained_stage_object.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/scripts.h"

namespace {

class ScriptTargets : public ScriptTest {
protected:
    StageScriptTarget* target = nullptr;

    void SetUp() override {
        ScriptTest::SetUp();
        palette_manager = create<PaletteManager>(0);
        video_system = static_cast<VideoSystem*>(game_new(sizeof(VideoSystem)));
        stage->script = start_text("end");
        stage->map->speed = 1;
        stage->map->cells[700] = 1;
        target = create<StageScriptTarget>(stage, Vec2{540, 240});
        stage->add_object(target, PlayStage::kEarly);
    }
    // Counts from 1, so 0 is free to mean that the state was not reached within the limit. A state
    // that already holds at the call is seen only after one more frame.
    u32 frames_until(const Member& state, u32 most = 5000) {
        for (u32 frame = 1; frame <= most; ++frame) {
            run_frames(1);
            if (target->state_function == state) return frame;
        }
        return 0;
    }
    u32 lights() { return u32(nodes_of<ChainedStageObject>(target->lights).size()); }

    const Member& exposed = *at<Member>(0x8023F480);
    const Member& finale = *at<Member>(0x8023F4C0);
};

}  // namespace

TEST_F(ScriptTargets, StopTheStageAndSendTenLights) {
    run_frames(20);
    EXPECT_EQ(stage->map->speed, 1);
    run_frames(1);
    EXPECT_EQ(stage->map->speed, 0);
    // This hit comes before the target is exposed and must be lost: all 40 hit points are still
    // there 210 frames later.
    target->note_hit_strength(100);
    run_frames(10 * 21);
    EXPECT_EQ(lights(), 10);
    EXPECT_EQ(target->hit_points, 40);
    EXPECT_NE(frames_until(exposed, 60 + 10 * 11), 0);
    EXPECT_TRUE(target->idle_lights.empty());
}

// They come for one option after the other.
TEST_F(ScriptTargets, LightsSnatchOptions) {
    player->option_chain = create<TreeObject>(stage, Vec2{100, 240}, nullptr);
    for (int i = 0; i < 2; ++i) player->option_chain->build();
    EXPECT_NE(frames_until(exposed), 0);
    EXPECT_TRUE(target->idle_lights.empty());
    EXPECT_FALSE(player->option_chain);
}

TEST_F(ScriptTargets, CanBeHarmedForAWhile) {
    frames_until(exposed);
    // 39 of the 40 points go and the target survives with 1, so the next hit of 1 is exactly
    // enough.
    target->note_hit_strength(39);
    run_frames(10);
    EXPECT_EQ(target->hit_points, 1);
    target->note_hit_strength(1);
    EXPECT_EQ(frames_until(finale), 1);
    EXPECT_EQ(stage->score, 5000);
    EXPECT_GT(stage->shake, 0);
    run_frames(1);
    EXPECT_TRUE(nodes_of<StageScriptTarget>(stage->early_objects).size());
    for (const HitRecord& hit : each<HitRecord>(hit_list->records, hit_list->count)) EXPECT_NE(hit.object, target);
    EXPECT_EQ(stage->map->cells[700], 1);
    // With the frame before, this makes 120 since the finale began, and only then does the solid
    // cell disappear.
    run_frames(119);
    EXPECT_EQ(stage->map->cells[700], 0);
    run_frames(125);
    EXPECT_EQ(stage->shake, 0);
    EXPECT_EQ(stage->map->speed, 1);
}

TEST_F(ScriptTargets, GiveUpWithoutPoints) {
    frames_until(exposed);
    EXPECT_EQ(frames_until(finale), 1200);
    EXPECT_EQ(stage->score, 0);
}

TEST_F(ScriptTargets, TakeTheirCourse) {
    player->velocity = {0, 1};
    EXPECT_EQ(course(2000), 1981947665u);
}
