#include "guest/app/game_app.h"

#include "guest/app/command_renderer.h"
#include "guest/app/render_passes.h"
#include "guest/app/system_manager.h"
#include "guest/data/palette_manager.h"
#include "guest/data/read_error_screen.h"
#include "guest/data/text_table.h"
#include "guest/display/glyph_rows.h"
#include "guest/kernel/frame_timer.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/kernel/power.h"
#include "guest/platform/contents.h"
#include "guest/platform/pad.h"
#include "guest/platform/vi.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/sound/sound_interface.h"

namespace {

constexpr Constant<f32> kUnit{0x8039B5C0}, kZero{0x8039B5C4};
constexpr Constant<f32> kScreenWidth{0x8039B5C8}, kScreenHeight{0x8039B5CC};
constexpr Constant<f32> kFullSize{0x8039B5D4};  // percent
constexpr Constant<f32> kMiddleX{0x8039B5D8}, kMiddleY{0x8039B5DC};

constexpr u32 kFieldBuffer = 1280 << 10;  // six layers of tiles, all of them fading, fit into it
constexpr u32 kSpriteBuffer = 512 << 10, kSmallBuffer = 128 << 10;

// The picture of the play field, in the size and at the place that the player has chosen.
void draw_play_field(VideoSystem* video) {
    const SaveData& options = save_data;
    bool scaled = options.screen_width != 100 || options.screen_height != 100;
    DrawCommand command{
        .flags = scaled ? kLinearFilter : 0u,
        .texture = kPlayFieldSlot,
        .position = {kMiddleX + f32(options.screen_x), kMiddleY + f32(options.screen_y)},
        .size = {kScreenWidth, kScreenHeight},
        .source = {kZero, kZero},
        .pivot = {kMiddleX, kMiddleY},
        .scale = {kUnit, kUnit},
        .rotation = kZero,
        .colour = 0xFFFFFFFF,
        .palette = nullptr,
    };
    if (scaled) {
        command.scale = {kUnit * f32(options.screen_width) / kFullSize, kUnit * f32(options.screen_height) / kFullSize};
    }
    render_draw_command(video, &command);
}

void choose_draw_buffers() {
    current_draw_buffer_large = draw_buffers_large[draw_buffer_index];
    current_draw_buffer_small = draw_buffers_small[draw_buffer_index];
}

}  // namespace

GUEST_FUNCTION(800070E0, GameApp::construct)
void GameApp::construct(SystemManager* manager) {
    TaskNode::construct(kTable);
    system_manager = manager;
    draw_buffers_held = 0;
    frame_timer = create<FrameTimer>();
    frame_timer->set_rate(kUnit);
    palette_manager = create<PaletteManager>(0);
    draw_buffer_single = create<DrawCommandBuffer>(kSpriteBuffer);
    for (u32 i : times(2u)) {
        draw_buffers_large[i] = create<DrawCommandBuffer>(kFieldBuffer);
        draw_buffers_small[i] = create<DrawCommandBuffer>(kSmallBuffer);
    }
    choose_draw_buffers();
    random_generator = create<MtRandom>();
    sound_interface = create<SoundInterface>();
    save_manager = create<SaveManager>();
    build_glyph_rows();
    video_system->load_texture_data(kWideFontSlot, kWideFontPicture.begin(), kGXTlutIA8);
    text_table_fill();
}

GUEST_FUNCTION(80007640, GameApp::hold_draw_buffers)
void GameApp::hold_draw_buffers() { draw_buffers_held = 1; }

GUEST_FUNCTION(80007650, GameApp::release_draw_buffers)
void GameApp::release_draw_buffers() { draw_buffers_held = 0; }

GUEST_FUNCTION(80007660, app_tick)
void app_tick(GameApp* app) {
    read_error_screen_if_requested();
    if (!power_requested && !reset_requested) return frame_run(app);
    save_manager->keep_data();
    VISetBlack(1);
    VIFlush();
    VIWaitForRetrace();
    PADRecalibrate(0xF0000000);
    if (!power_requested) system_restart(1);
    content_lib_shutdown();
    system_shutdown();
}

GUEST_FUNCTION(800076E0, frame_run)
void frame_run(GameApp* app) {
    for (be_s32& countdown : each(frame_countdowns.get())) {
        if (countdown != 0) --countdown;
    }
    VideoSystem* video = video_system;
    video_begin_frame(video);
    bool held = app->draw_buffers_held;
    bool update = !frame_timer->skip_update();
    if (!held) {
        choose_draw_buffers();
        current_draw_buffer_large->reset();
        draw_buffer_single->reset();
        current_draw_buffer_small->reset();
    }

    u8 copy_pass = play_scene_copy_pass_flag;
    if (update) {
        app->system_manager->tick();
        if (play_scene_copy_pass_flag != copy_pass) copy_pass = 0;
        held |= app->draw_buffers_held;  // the HOME menu has just opened and drawn the screen
    } else {
        if (!held) draw_buffer_other_small()->copy_into(current_draw_buffer_small, {kZero, kZero});
        copy_pass = 0;
    }

    if (!held) {
        if (copy_pass) {
            draw_buffer_single->copy_into(current_draw_buffer_large, {kZero, kZero});
            render_pass_with_copy(video, current_draw_buffer_large, &video->texture_slots[kPlayFieldSlot]);
        }
        draw_play_field(video);
        render_pass(video, current_draw_buffer_small);
        sound_interface->tick();
    }
    video_end_frame(video);
    frame_timer->advance();
    if (!held && update) draw_buffer_index = draw_buffer_index ^ 1;
}
