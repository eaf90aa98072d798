/*
 * Plays a small set of animations on a ModelInstance and reads back which frames it draws, how it
 * ends and what it puts into the draw buffer. SetUp makes the buffer, the set and the model; shown
 * then does one update at a time and writes the frames as a string. Since drawing also moves the
 * animation on, the tests advance time only by drawing. The last test lets a script of actions
 * steer the model between updates.
 */
#include "guest/data/game_params.h"
#include "guest/display/model_actions.h"
#include "guest/display/model_instance_b.h"
#include "tests/support/animations.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using Maker = AnimationFileMaker;

// The order must match the lists given to Maker::load in SetUp, since these values are used as
// animation numbers.
enum : s32 { kSteps, kStill, kTwoParts };  // the animations

class Models : public testing::Test {
protected:
    void SetUp() override {
        draw_buffer_single = create<DrawCommandBuffer>(0x2000);
        // The frames of the first animation last 1, 2, 1 and 3 updates, so one pass takes 7 and
        // reads "0112333".
        animation_set = Maker::load({
            {{{1}, {2}, {1}, {3}}},
            {{{0}, {0}}},
            {{{1, {{.x = -3.5f, .y = 2.25f, .image = 1}, {.x = 1, .image = 2}}}}},
        });
        model = create<ModelInstance>(0);
    }

    // The frames shown in the next updates: a dot for one without picture. It ends with what became of the model.
    std::string shown(u32 updates) {
        std::string frames;
        while (updates-- > 0) {
            draw_buffer_single->reset();
            // Read before draw, which may already move on to the next frame.
            s32 frame = model->frame;
            if (model->state == kRunning) model->draw();
            frames += draw_buffer_single->count > 0 ? char('0' + frame) : '.';
        }
        if (model->state == kFinished) frames += " finished";
        if (!model->is_running()) frames += " stopped";
        return frames;
    }

    ModelInstance* model;
};

}  // namespace

TEST_F(Models, AnimationsRunByTheirDurationsAndEndAsAsked) {
    struct Case {
        s32 mode, start;
        f32 speed;
        const char* shown;
    };
    // Backwards, the start counts from the last frame: 0 begins at frame 3, and 9, taken as 1
    // among four frames, begins at frame 2. A looping speed of 7 is a whole pass and stays on
    // frame 0. Speed 1000.37 leaves 6.37 after 142 passes, so the time falls by 0.63 per update:
    // 0, 6.37, 5.74 and so on, which shows "03333".
    const Case cases[] = {
        {kStopAtEnd, 0, 1, "0112333333 stopped"},
        {kStopAtEnd, 0, 0.5f, "0011112233"},
        {kStopAtEnd, 0, 100, "0333333333 stopped"},
        {kStopAtEnd, 2, 1, "2333333333 stopped"},
        {kStopAtEnd, 2, 0, "2222222222 stopped"},
        {kStopAtEnd, 0, -1, "3332110000 stopped"},
        {kStopAtEnd, 9, -1, "2110000000 stopped"},
        {kLoop, 0, 1, "0112333011"},
        {kLoop, 0, -1, "3332110333"},
        {kLoop, 0, 7, "0000000000"},
        {kLoop, 0, 1000.37f, "0333322111"},
        {kFinishAtEnd, 0, 1, "0112333... finished"},
        {kHideAtEnd, 0, 1, "0112333... stopped"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << "mode " << c.mode << ", start " << c.start << ", speed " << c.speed);
        // Gives each case a new model, so nothing is left of the previous mode or speed.
        SetUp();
        model->play(kSteps, c.mode, c.start, c.speed);
        EXPECT_EQ(shown(10), c.shown);
    }
}

TEST_F(Models, FramesWithoutTimeDontHoldTheGameUp) {
    // Both frames last 0 updates; stepping on until some time is used up would never end here.
    model->play(kStill, kLoop, 0, 1);
    EXPECT_EQ(shown(3), "000");
    model->play(99, kLoop, 0, 1);  // no such animation
    EXPECT_EQ(shown(3), "...");
    model->play(99, kLoop, 0, -1);
    EXPECT_EQ(shown(3), "...");
}

TEST_F(Models, GoOnAfterAbsurdSpeeds) {
    // Near 1e8 a float moves in steps of 8, more than the whole pass of 7, and 1e20 exceeds a
    // 64-bit integer.
    for (f32 speed : {1e8f, -1e8f, 1e20f}) {
        model->play(kSteps, kLoop, 0, speed);
        shown(3);
        model->set_speed(1);
        // Seven updates at speed 1 make a full pass, so each frame must turn up wherever the model
        // had got to.
        std::string frames = shown(7);
        for (char frame : {'0', '1', '2', '3'}) EXPECT_NE(frames.find(frame), std::string::npos) << speed;
    }
}

TEST_F(Models, HiddenModelsGoOn) {
    model->play(kSteps, kLoop, 0, 1);
    model->hide();
    EXPECT_EQ(shown(3), "...");
    model->show();
    // The three hidden updates used up "011", so the model reappears with frame 2.
    EXPECT_EQ(shown(3), "233");
}

TEST_F(Models, PartsAreDrawnOnWholePixelsWithTheModelsColourAndPalette) {
    model->play(kTwoParts, kStopAtEnd, 0, 0);
    model->set_position(10, 20);
    model->set_key(-7);
    model->set_colour(0x80FF4020);
    model->set_flip(1);
    model->set_texture_base(4);
    be_u16* palette = static_cast<be_u16*>(game_new(512));
    model->set_palette(palette);
    // While this is set, set_palette(nullptr) leaves the earlier palette in place, as the drawn
    // commands show. It is global, so it goes back to 0 afterwards.
    game_params->fixed_palettes = 1;
    model->set_palette(nullptr);
    game_params->fixed_palettes = 0;
    model->draw();

    ASSERT_EQ(draw_buffer_single->count, 2);
    const u32 textures[] = {6, 5};  // the last part first
    // The flip negates x before the model's place is added: 10 - 1 = 9, and 10 + 3.5 = 13.5, cut
    // to 13. The y of 20 + 2.25 is cut to 22.
    const Vec2 positions[] = {{9, 20}, {13, 22}};
    for (u32 i : {0, 1}) {
        const auto& entry = draw_buffer_single->index[i];
        // The command lies directly behind its record header, which the + 1 skips.
        const auto& command = *reinterpret_cast<DrawCommand*>(entry.record + 1);
        EXPECT_EQ(entry.key, -7);
        EXPECT_EQ(command.texture, textures[i]);
        EXPECT_EQ(command.position.x, positions[i].x);
        EXPECT_EQ(command.position.y, positions[i].y);
        EXPECT_EQ(command.scale.x, -1);
        EXPECT_EQ(u32(command.colour), 0x80FF4020);
        EXPECT_EQ(command.palette, palette);
    }
}

TEST_F(Models, AScriptPlaysWaitsAndSlowsDown) {
    LockedList* script = create<LockedList>(1);
    script->append(make_play_anim_action(model, kSteps, kStopAtEnd, 1));
    script->append(make_wait_anim_action(model));
    script->append(make_play_anim_action(model, kSteps, kLoop, -1));
    script->append(make_set_speed_action(model, -0.5f));
    std::string frames;
    while (script->state == kRunning) {
        script->tick();
        // Only the first character counts, because shown may append how the model ended.
        frames += shown(1)[0];
    }
    EXPECT_EQ(frames, "01123333");  // the last one belongs to the second animation
    EXPECT_EQ(model->get_speed(), -0.5f);
}
