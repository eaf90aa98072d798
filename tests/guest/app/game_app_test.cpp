#include "guest/app/game_app.h"
#include "guest/app/command_renderer.h"
#include "guest/app/system_manager.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_interface.h"
#include "tests/support/canvas.h"

namespace {

constexpr Address kManagerTable = 0x80003100;

u32 updates;
void (*during_update)();

// A game that paints the play field in the colour of the update's number and puts one rectangle over it.
void update(TaskNode*) {
    ++updates;
    draw_buffer_single->push_rect({{0, 0}, {640, 480}, updates << 24 | 0xFF}, 0);
    current_draw_buffer_small->push_rect({{0, 0}, {8, 8}, 0xFFFFFFFF}, 0);
    if (during_update) during_update();
}

class Frames : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        create<VideoSystem>();
    }

    // What GameApp::construct makes, as far as a frame needs it; the sound is off.
    void SetUp() override {
        video_system->create_texture_target(kPlayFieldSlot, {640, 480}, kGXRGBA8);
        frame_timer = create<FrameTimer>();
        draw_buffer_single = create<DrawCommandBuffer>(0x1000);
        for (u32 i = 0; i < 2; ++i) {
            draw_buffers_large[i] = create<DrawCommandBuffer>(0x1000);
            draw_buffers_small[i] = create<DrawCommandBuffer>(0x1000);
        }
        draw_buffer_index = 0;
        sound_interface = static_cast<SoundInterface*>(game_new(sizeof(SoundInterface)));
        sound_interface->state = kPaused;
        save_data->screen_width = save_data->screen_height = 100;
        play_scene_copy_pass_flag = 1;

        *at<be_u32>(kManagerTable + TaskNode::vt::update::offset) = 0xF1000010;
        app = static_cast<GameApp*>(game_new(sizeof(GameApp)));
        app->system_manager = static_cast<SystemManager*>(game_new(sizeof(SystemManager)));
        app->system_manager->vtable = kManagerTable;
        updates = 0;
        during_update = nullptr;
    }

    // Which update the picture of the play field is from.
    u32 play_field() {
        DrawCommand command{
            .texture = kPlayFieldSlot, .position = {0, 0}, .size = {640, 480}, .scale = {1, 1}, .colour = 0xFFFFFFFF};
        render_draw_command(video_system, &command);
        look();
        return pixel(320, 240) >> 24;
    }

    GameApp* app;
};

}  // namespace

GUEST_FUNCTION(F1000010, update)

TEST_F(Frames, AFrameWithoutUpdateShowsTheLastPictureAgain) {
    frame_run(app);
    frame_run(app);
    EXPECT_EQ(updates, 2);
    EXPECT_EQ(play_field(), 2);
    u32 index = draw_buffer_index;
    for (int i = 0; i < 3; ++i) {
        frame_timer->skip = 1;
        frame_run(app);
        EXPECT_EQ(updates, 2);
        EXPECT_EQ(play_field(), 2);
        EXPECT_EQ(current_draw_buffer_small->count, 1);
        EXPECT_EQ(draw_buffer_index, index);
    }
    frame_run(app);
    EXPECT_EQ(play_field(), 3);
    EXPECT_EQ(draw_buffer_other_small()->count, 1);
}

TEST_F(Frames, ThePlayFieldStandsStillWhileItsFlagIsOff) {
    frame_run(app);
    during_update = [] { play_scene_copy_pass_flag = 0; };
    frame_run(app);
    EXPECT_EQ(play_field(), 1);
    during_update = [] { play_scene_copy_pass_flag = 1; };
    frame_run(app);
    EXPECT_EQ(play_field(), 1);  // on again from the next frame
    frame_run(app);
    EXPECT_EQ(play_field(), 4);
}

TEST_F(Frames, HeldBuffersStayAsTheyAre) {
    frame_run(app);
    app->hold_draw_buffers();
    during_update = [] {
        draw_buffer_single->reset();
        current_draw_buffer_small->reset();
    };
    u32 index = draw_buffer_index;
    for (u32 i = 0; i < 4; ++i) {
        frame_timer->skip = i % 2;
        frame_run(app);
        EXPECT_EQ(current_draw_buffer_small->count, 0);
        EXPECT_EQ(play_field(), 1);
    }
    EXPECT_EQ(updates, 3);
    EXPECT_EQ(draw_buffer_index, index);
    app->release_draw_buffers();
    frame_run(app);
    EXPECT_EQ(draw_buffer_index, index ^ 1);
}

TEST_F(Frames, TheUpdateThatHoldsTheBuffersDrawsItsFrameItself) {
    frame_run(app);
    app_object = app;
    during_update = [] { app_object->hold_draw_buffers(); };
    frame_run(app);
    EXPECT_EQ(play_field(), 1);
}

TEST_F(Frames, CountdownsEndAtZero) {
    frame_countdowns[0] = 2, frame_countdowns[9] = 1;
    for (s32 left : {1, 0, 0}) {
        frame_run(app);
        EXPECT_EQ(frame_countdowns[0], left);
        EXPECT_EQ(frame_countdowns[9], 0);
    }
}
