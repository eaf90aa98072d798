/*
 * Tests gates: two caps with a barrier that grows between them, led by script commands or placed
 * by the map. The fixture writes a small script that creates a gate and gives it the commands
 * under a label of its own. The tests then run frames and read positions, hit boxes and draw
 * counts. Scripted gates live in the early list, oldest first, and that order decides which of
 * them draws the shared light.
 */
#include "guest/stage_objects/render_pass_object.h"
#include "guest/app/video_system.h"
#include "guest/data/palette_manager.h"
#include "guest/display/model_instance_b.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/strip_texture_pass.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/scripts.h"

#include <sstream>

namespace {

class Gates : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        palette_manager = create<PaletteManager>(0);
        video_system = static_cast<VideoSystem*>(game_new(sizeof(VideoSystem)));  // without textures nothing is drawn
    }
    void TearDown() override { stage->early_objects->clear(); }  // the oldest of all gates would draw for the next ones
    RenderPassObject* add(const std::string& commands) {
        // The outer script ends right after create_gate, while the gate goes on with the commands
        // under its label. The numbers are x, y and the distance between the caps: 200 with 120
        // puts them at y 140 and 260.
        frames_to_end(start_text("create_gate 300 200 120 gate \n end \n gate: \n" + commands));
        return nodes_of<RenderPassObject>(stage->early_objects).back();
    }
    static std::string boxes(HitRole role) {
        std::ostringstream text;
        for (const HitRecord& hit : each<HitRecord>(hit_list->records, hit_list->count))
            if (hit.role == role) text << hit.box.top << ".." << hit.box.bottom << ' ';
        return text.str();
    }
};

}  // namespace

TEST_F(Gates, CloseFromBothEnds) {
    RenderPassObject* gate = add("gate_close 40 \n gate_wait 1000");
    run_frames(2);
    EXPECT_EQ(boxes(kTarget), "124..156 244..276 ");
    // The attack boxes are 2 smaller at top and bottom than the target boxes, so a cap can be shot
    // a little before it does harm.
    EXPECT_EQ(boxes(kAttack), "126..154 246..274 ");
    run_frames(20);
    EXPECT_EQ(gate->extension, 0.5f);
    // Between the caps' inner edges, 156 and 244, lie 88. Half closed, each side covers 22 of its
    // 44, up to 178 and down to 222. Fully closed, they meet at 200.
    EXPECT_EQ(boxes(kAttack), "126..154 246..274 156..178 222..244 ");
    EXPECT_EQ(draw_buffer_single->count, 4);
    run_frames(30);
    EXPECT_EQ(boxes(kAttack), "126..154 246..274 156..200 200..244 ");
    EXPECT_EQ(draw_buffer_single->count, 3);
}

TEST_F(Gates, DoWhatTheirScriptSays) {
    RenderPassObject* gate = add(R"(
        gate_sound 1
        gate_sound 99
        gate_move 400 100 10
        gate_length 60 4
        gate_wait_move
        gate_wait 3
        gate_fly 370 140 5.0
        gate_wait_move
        gate_end)");
    EXPECT_EQ(stage->large_objects, 1);
    run_frames(12);
    EXPECT_EQ(gate->position.x, 400);
    EXPECT_EQ(gate->position.y, 100);
    EXPECT_EQ(gate->cap_distance, 60);
    // The caps stand half the distance from the middle: 100 - 30.
    EXPECT_EQ(gate->top_cap->position.y, 70);
    // Three frames of waiting, then the flight: from (400, 100) to (370, 140) it is 50, which
    // takes 10 frames at speed 5.
    run_frames(5 + 10);
    EXPECT_EQ(gate->position.x, 370);
    EXPECT_EQ(gate->state, kRunning);
    run_frames(2);
    EXPECT_TRUE(stage->early_objects->empty());
    EXPECT_EQ(stage->large_objects, 0);
}

TEST_F(Gates, GoOnAfterOddNumbers) {
    // Negative times, zero durations and speeds, unknown words and commands that are not for
    // gates: none may stop the script, which has to reach gate_end within six frames.
    for (const char* command : {"gate_wait -5", "gate_move 0 0 -5", "gate_move 0 0 0", "gate_fly 0 0 0.0",
                                "gate_length 0 -1", "gate_close -1", "gate_sound -1", "nothing", "create 1 2 3"}) {
        add(std::string(command) + "\n gate_wait_move \n gate_end");
        run_frames(6);
        EXPECT_TRUE(stage->early_objects->empty()) << command;
    }
    // The end of the text ends the gate just as gate_end does.
    add("gate_wait 1");  // nothing follows
    run_frames(6);
    EXPECT_TRUE(stage->early_objects->empty());
}

// One texture is enough: the oldest gate draws it.
TEST_F(Gates, ShareTheirLight) {
    // One character for each gate's light, in the order of the list: '*' if its pass has something
    // to draw.
    auto frames_shown = [this] {
        std::string frames;
        for (auto* gate : nodes_of<RenderPassObject>(stage->early_objects))
            for (auto* pass : nodes_of<StripTexturePass>(&gate->children)) frames += pass->buffer->count ? '*' : '.';
        return frames;
    };
    for (int i = 0; i < 3; ++i) add("gate_wait 1000");
    run_frames(3);
    EXPECT_EQ(frames_shown(), "*..");
    // Once the oldest has finished, the next in the list takes over the drawing.
    nodes_of<RenderPassObject>(stage->early_objects).front()->finish();
    run_frames(2);
    EXPECT_EQ(frames_shown(), "*.");
}

TEST_F(Gates, OfTheMapScrollBy) {
    stage->map->speed = 4;
    PlacementRecord record{};
    record.param_a = 99;
    auto* gate = create<RenderPassObject>(stage, Vec2{0, 200}, &record);
    stage->add_object(gate);
    run_frames(24);
    // Without a script the gate moves with the map, 24 * 4 = 96. One more step, to -100, removes
    // it.
    EXPECT_EQ(gate->position.x, -96);
    // 99 gives each cap a distance of 49 from y 200, half of it rounded down.
    EXPECT_EQ(gate->top_cap->position.y, 151);
    EXPECT_EQ(gate->bottom_cap->position.y, 249);
    run_frames(1);
    EXPECT_TRUE(stage->objects->empty());
}

TEST_F(Gates, TakeTheirCourse) {
    // These commands also use the optional last numbers, which the other tests leave out.
    add(R"(
        gate_close 40 2.0
        gate_move 100 100 50 -2.0
        gate_wait 30
        gate_length 300 60 1.5
        gate_open 30
        gate_wait 90)");
    EXPECT_EQ(course(200), 3577525324u);
}
