/*
 * Runs whole plays frame by frame on a game built anew for each test, with one offscreen display
 * that stays open. SetUp builds the game's globals and the scene, then puts the files. A test
 * calls start or start_in_play, which hangs a stage into the scene's children, and then one of the
 * run methods. Those all go through run_frame, and the play counts as over once the scene has no
 * children left.
 */
#pragma once

#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/data/palette_manager.h"
#include "guest/display/screen_fader.h"
#include "guest/input/kpad_user.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/frame_timer.h"
#include "guest/platform/gx.h"
#include "guest/play_scene/play_scene.h"
#include "guest/player/player_data.h"
#include "guest/player_shots/projectile_images.h"
#include "guest/saves/save_data.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_play/play_result.h"
#include "guest/stage_runtime/hit_list.h"
#include "sample/script_assembler.h"
#include "tests/support/fresh_input.h"
#include "tests/support/map_files.h"
#include "tests/support/offscreen.h"
#include "tests/support/stage.h"

// Whole plays, as the game's first scene starts them. Stages are short and empty, unless a test puts files of its own.
class PlayTest : public testing::Test {
protected:
    static constexpr u32 kStageLength = 10;  // cells

    // The flag is shared by the classes derived from this one, so the display and the static data
    // are set up once per process, however many suites run.
    static void SetUpTestSuite() {
        static bool open = false;
        if (std::exchange(open, true)) return;
        open_offscreen_display();
        player_file_static_init();
        player_side_file_static_init();
        player_shot_file_static_init();
        GXInit(nullptr, 0);
        create<VideoSystem>();
    }

    void SetUp() override {
        set_up_game();
        // Comes after set_up_game, which has already loaded the palettes: an override of put_files
        // is too late to change 2#colours.bin.
        put_files();
    }

    // Whoever overrides this plays with the files of the game folder.
    virtual void put_files() {
        animation_set = AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(201, {{{10}}}));
        for (const char* stage : {"stage1", "stage2", "stage3", "stage4", "stage5", "extra1", "extra2"})
            put_stage(stage, kStageLength);
        put_map("2#a.map", {});
        files.put("2#masks.bmp", solid_masks());
        Bytes script = assemble_script("end\n restart:\n end\n lost:\n end\n");
        files.put("2#extra5.script", {reinterpret_cast<const char*>(script.data()), script.size()});
    }

    void set_up_game() {
        start_input_anew();
        draw_buffer_single = create<DrawCommandBuffer>(0x80000u);
        // Two of each, since run_frame switches between them.
        for (u32 i = 0; i < 2; ++i) {
            draw_buffers_large[i] = create<DrawCommandBuffer>(0x80000u);
            draw_buffers_small[i] = create<DrawCommandBuffer>(0x20000u);
        }
        create_sound();
        random_generator = create<MtRandom>();
        frame_timer = create<FrameTimer>();
        palette_manager = create<PaletteManager>(0);
        palette_manager->load("2#colours.bin");
        hit_list = create<HitList>(HitList::kCapacity);
        ground_list = create<HitList24>(HitList24::kCapacity);
        current_draw_buffer_small = draw_buffers_small[0];
        screen_fader = create<ScreenFader>();
        save_data->construct();
        load_game_params();
        scene = static_cast<FirstScene*>(game_new(sizeof(FirstScene)));
        // Only the FrameworkObject part of the scene is constructed, so what else a play needs of
        // it, such as the recording, has to be set by hand.
        scene->FrameworkObject::construct();
        scene->recording = create<InputRecording>(0u, 0x10000u);
    }

    void put_text(const std::string& path, const std::string& lines) {
        std::string text;
        for (char c : lines) text += c == '\n' ? "\r\n" : std::string(1, c);
        files.put(path.c_str(), text);
    }
    void put_stage(const std::string& name, u32 length) {
        // A cell is 16 units wide: the default length of 10 gives "x, 160".
        put_text("2#" + name + ".txt", "map\na.map\nend\nx, " + std::to_string(16 * length) + "\nspeed\n2\n");
    }
    void put_map(const char* path, std::vector<MapFile::Placed> placed) {
        constexpr u32 kNoSheets = 9, kWidth = 60, kHeight = 30;
        MapFile file{.stage = kNoSheets, .width = kWidth, .height = kHeight, .placed = std::move(placed)};
        // The layer and the ground both need a value for each of the 60 * 30 = 1800 cells; here
        // they are all zero.
        file.layers = {{{}, std::vector<u16>(kWidth * kHeight)}};
        file.ground.resize(kWidth * kHeight);
        files.put(path, file.bytes());
    }

    // Puts a new play into the scene but runs no frame yet. A second call while the first play
    // goes on would leave both in the scene, with stage and result pointing to the later one.
    PlayStage* start(const PlaySetup& setup, u32 difficulty = kNormalGame, u32 lives = 3) {
        result = static_cast<PlayResult*>(game_new(sizeof(PlayResult)));
        stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
        stage->construct_for_play(result, scene, setup.kind == kReplay, 0x20000, difficulty, lives, 0, setup);
        scene->children.append(stage);
        return stage;
    }
    PlayStage* start_in_play(const PlaySetup& setup, u32 difficulty = kNormalGame, u32 lives = 3) {
        start(setup, difficulty, lives);
        // If the play ends or 3000 frames pass before it can be paused, the test fails here, but
        // goes on.
        EXPECT_TRUE(run_until([&] { return !stage->cant_pause; }));
        return stage;
    }

    bool is_over() { return scene->children.empty(); }

    void run_frame() {
        // Takes turns between the two pairs of buffers, 0, 1, 0, 1, so the pair of the frame
        // before is left as it was.
        u32 index = 1 - draw_buffer_index;
        draw_buffer_index = index;
        current_draw_buffer_large = draw_buffers_large[index];
        current_draw_buffer_small = draw_buffers_small[index];
        for (DrawCommandBuffer* buffer :
             {draw_buffer_single.get(), draw_buffers_large[index], draw_buffers_small[index]})
            buffer->reset();
        // play_scene is bare memory from game_new, so it has to be given the scene before collide,
        // which runs the frame.
        play_scene->first_scene = scene;
        play_scene->collide();
    }
    void run_frames(u32 count) {
        while (count-- > 0 && !is_over()) run_frame();
    }

    // -> whether it came to that
    template<class F> bool run_until(F&& happened, u32 most = 3000) {
        // A frame runs before the first question, so a condition that holds already still costs
        // one. The end of the play is checked first: happened may read the stage, and isn't asked
        // once the play has left the scene.
        for (u32 frame = 0; frame < most; ++frame) {
            run_frame();
            if (is_over()) return false;
            if (happened()) return true;
        }
        return false;
    }
    bool run_to_end(u32 most = 3000) {
        // The condition never holds, so run_until gives false either way, and is_over has to tell
        // an ended play from one that ran out of frames.
        run_until([] { return false; }, most);
        return is_over();
    }

    CachedFiles files;
    PlayScene* play_scene = static_cast<PlayScene*>(game_new(sizeof(PlayScene)));
    FirstScene* scene;
    PlayStage* stage;
    PlayResult* result;
};
