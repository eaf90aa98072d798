/*
 * Renders a model from the sample game and judges the picture by its lit pixels instead of
 * comparing images. The suite loads the texture and the animations once, while each test gets its
 * own buffer, object list and model. frame runs the objects, renders their commands and fetches
 * the picture; lit then measures the bounds and the total brightness. Because shapes are only
 * measured, the checks allow some pixels of tolerance.
 */
#include "guest/app/render_passes.h"
#include "guest/data/file_manager.h"
#include "guest/display/draw_actions.h"
#include "guest/display/model_actions.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/heap.h"
#include "runtime/core/game_folder.h"
#include "tests/support/canvas.h"
#include "tests/support/sample_game.h"

#include <algorithm>

namespace {

constexpr u32 kGiantSheet = 4;
constexpr s32 kGiant = 112;
// Both are white and differ only in alpha, so the tween between them fades without changing the
// hue.
constexpr Rgba kWhite = 0xFFFFFFFF, kClear = 0xFFFFFF00;

// Models of the sample game, from its files to the screen.
class Scene : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        game_folder = sample_game();
        file_system_static_init();
        // Has to exist before the next line loads a texture through video_system.
        create<VideoSystem>();
        video_system->load_texture_file(kGiantSheet, "2#sprites8.bmp", kGXTlutRGB5A3);
        animation_set = create<AnimationSet>("animation.bin");
    }
    void SetUp() override {
        draw_buffer_single = create<DrawCommandBuffer>(0x4000);
        objects = create<FrameworkObject>();
        model = create<ModelInstance>(kGiantSheet);
        model->play(kGiant, kLoop, 0, 1);
        model->set_position(320, 240);
        objects->children.append(model);
    }

    void frame() {
        // The order matters: last frame's commands go, the objects add new ones, the pass renders
        // them, and only then does look take the picture that pixel reads.
        draw_buffer_single->reset();
        objects->run_frame();
        video_reset_2d_state(video_system);
        render_pass(video_system, draw_buffer_single);
        look();
    }

    // What is lit, and how much.
    struct Lit {
        // The bounds start inside out, so the first lit pixel sets all four. If none is lit, the
        // width stays at -640.
        s32 left = 640, right = 0, top = 480, bottom = 0;
        u64 light = 0;
        s32 width() const { return right - left; }
        s32 height() const { return bottom - top; }
    };
    Lit lit() const {
        Lit lit;
        for (s32 y = 0; y < 480; ++y) {
            for (s32 x = 0; x < 640; ++x) {
                u32 colour = pixel(x, y) >> 8;
                if (colour == 0) continue;
                // Right and bottom lie one past the pixel: a single one at x = 5 gives 5 and 6, a
                // width of 1.
                lit.left = std::min(lit.left, x), lit.right = std::max(lit.right, x + 1);
                lit.top = std::min(lit.top, y), lit.bottom = std::max(lit.bottom, y + 1);
                lit.light += (colour >> 16) + (colour >> 8 & 255) + (colour & 255);
            }
        }
        return lit;
    }

    FrameworkObject* objects;
    ModelInstance* model;
};

}  // namespace

TEST_F(Scene, AModelGrowsTurnsAndFades) {
    frame();
    Lit first = lit();
    EXPECT_NEAR(first.width(), 44, 4);
    // Left plus right is twice the centre, so 640 means centred on x = 320.
    EXPECT_NEAR(first.left + first.right, 640, 4);
    EXPECT_NEAR(first.top + first.bottom, 480, 4);

    constexpr s32 kFrames = 24;
    objects->children.append(make_scale_action(model, {1, 1}, {4, 2}, kFrames, 1));
    objects->children.append(make_rotation_action(model, kFrames, 0, 90, 1));
    // One frame more than the actions last, so the final values are drawn even if the model draws
    // before the actions change it.
    for (s32 i = 0; i < kFrames + 1; ++i) frame();
    Lit turned = lit();
    // After a quarter turn the width comes from the old height, scaled by 2, and the height from
    // the old width, scaled by 4.
    EXPECT_NEAR(turned.width(), first.height() * 2, 8);
    EXPECT_NEAR(turned.height(), first.width() * 4, 8);
    EXPECT_NEAR(turned.top + turned.bottom, 480, 8);

    objects->children.append(make_colour_tween(model, kWhite, kClear, kFrames, 1));
    for (s32 i = 0; i < kFrames / 2 + 1; ++i) frame();
    EXPECT_NEAR(f64(lit().light) / f64(turned.light), 0.5, 0.1);
    for (s32 i = 0; i < kFrames / 2; ++i) frame();
    EXPECT_EQ(lit().light, 0);
}
