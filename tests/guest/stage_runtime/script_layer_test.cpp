/*
 * Plays small scripts in a ScriptLayer and counts the frames until the layer has left its scene.
 * It can close because the script ended, because there is none or because the player pressed a
 * button; each way leads through the same fade of 15 frames.
 */
#include "guest/stage_runtime/script_layer.h"

#include "guest/display/rect_object.h"
#include "guest/display/screen_fader.h"
#include "guest/input/remote_channel.h"
#include "tests/support/fresh_input.h"
#include "tests/support/scripts.h"

namespace {

constexpr u32 kFadeFrames = 15;

class ScriptLayers : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        start_input_anew();
        current_draw_buffer_small = create<DrawCommandBuffer>(0x1000);
        screen_fader = create<ScreenFader>();
        scene = create<FrameworkObject>();
    }

    ScriptLayer* open(const std::string& text) {
        files.put("cut-scene", assembled(text));
        auto* layer = create<ScriptLayer>("cut-scene");
        scene->children.append(layer);
        return layer;
    }

    // -> in which frame the layer has gone; 0: not in so many
    u32 frames_to_end(u32 most = 100) {
        for (u32 frame = 1; frame <= most; ++frame) {
            // The buffers are emptied for each frame, as nothing else here consumes their
            // commands.
            draw_buffer_single->reset();
            current_draw_buffer_small->reset();
            scene->run_frame();
            screen_fader->tick();
            // Read after the tick, so that the fader's value of this very frame counts.
            darkest = std::max(darkest, screen_fader->cover->get_colour().alpha);
            if (!scene->children.head) return frame;
        }
        return 0;
    }

    FrameworkObject* scene;
    u8 darkest = 0;
};

}  // namespace

TEST_F(ScriptLayers, CloseWhenTheirScriptHasEnded) {
    open("wait 20 \n end");
    EXPECT_FALSE(frames_to_end(20));
    darkest = 0;
    // Counted from the second call on: the layer goes in frame 20 + 18 = 38.
    EXPECT_EQ(frames_to_end(), 3 + kFadeFrames);
    EXPECT_EQ(darkest, 255);
    // The screen went fully dark on the way and is clear again once the layer has gone.
    EXPECT_EQ(screen_fader->cover->get_colour().alpha, 0);
}

TEST_F(ScriptLayers, CloseWhenThereIsNoScript) {
    scene->children.append(create<ScriptLayer>("no such file"));
    EXPECT_EQ(frames_to_end(), 1 + kFadeFrames);
}

TEST_F(ScriptLayers, CloseWhenThePlayerSkipsThem) {
    ScriptLayer* layer = open("here: \n yield \n goto here");
    // A button held in both frames isn't a new press, so the endless script keeps running for all
    // 100 frames.
    layer->controls->held = layer->controls->previous = 0x40000000;  // since before it was there
    EXPECT_FALSE(frames_to_end());
    // With previous empty the held button counts as just pressed, and the fade starts in the next
    // frame.
    layer->controls->previous = 0;
    EXPECT_EQ(frames_to_end(), 1 + kFadeFrames);
}
