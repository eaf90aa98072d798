/*
 * Runs the play scene from its start-up screens into a first scene whose update is replaced by
 * update_scene, and checks what the scene does around it. The fixture ticks the scene without a
 * main loop: frame() empties both draw buffers, ticks, sorts and reports the colour lying in
 * front. frames_until_scene() repeats that until update_scene has counted a first call. The last
 * test looks at the colour tables instead, which creating a scene changes in the global palette
 * manager.
 */
#include "guest/play_scene/play_scene.h"

#include "guest/app/video_system.h"
#include "guest/data/file_manager.h"
#include "guest/data/palette_manager.h"
#include "guest/display/rect_object.h"
#include "guest/display/screen_fader.h"
#include "guest/home_menu/home_menu.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/play_scene/startup_sequence.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_runtime/hit_list.h"
#include "runtime/core/game_folder.h"
#include "tests/support/animations.h"
#include "tests/support/canvas.h"
#include "tests/support/fresh_input.h"
#include "tests/support/sample_game.h"
#include "tests/support/sound.h"

#include <cmath>

namespace {

constexpr Address kSceneTable = 0x80003100;
// What frame() returns when the small buffer is empty or its foremost command is not a rectangle.
constexpr u32 kNothing = 0xFFFFFF00;

u32 scene_updates;
SimpleObject *attacker, *target;

// A scene in which an object is hit in every frame.
void update_scene(FirstScene*) {
    ++scene_updates;
    // Records of the last frame must be gone before the scene updates, or old hits would count
    // again. The entries added below give the next frame something to find if they were kept.
    EXPECT_EQ(hit_list->count, 0);
    EXPECT_EQ(ground_list->count, 0);
    HitRecord attack{attacker, kPlayerSide, kAttack, {0, 0, 8, 8}, 3};
    hit_list->add(attack);
    // Overlaps the attack from 4 to 8 in both directions and belongs to the other side, so the
    // pair must be found as a hit of strength 3.
    HitRecord box{target, kEnemySide, kTarget, {4, 4, 12, 12}, 0};
    hit_list->add(box);
    ground_list->add({0, 0, 8, 8}, 1, nullptr);
}

class PlayScenes : public Canvas {
protected:
    static void SetUpTestSuite() {
        Canvas::SetUpTestSuite();
        game_folder = sample_game();
        file_system_static_init();
        create<VideoSystem>();
    }
    void SetUp() override {
        start_input_anew();
        create_sound();
        home_menu = static_cast<HomeMenu*>(game_new(sizeof(HomeMenu)));
        palette_manager = create<PaletteManager>(0);
        animation_set = AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(30, {{{10}}}));
        current_draw_buffer_large = create<DrawCommandBuffer>(0x1000);
        current_draw_buffer_small = create<DrawCommandBuffer>(0x1000);
        for (SimpleObject** object : {&attacker, &target}) {
            *object = static_cast<SimpleObject*>(game_new(sizeof(SimpleObject)));
            (*object)->vtable = SimpleObject::kTable;
        }
        scene_updates = 0;
        *at<be_u32>(kSceneTable + TaskNode::vt::destroy::offset) =
            *at<be_u32>(0x8029ED18 + TaskNode::vt::destroy::offset);
        *at<be_u32>(kSceneTable + TaskNode::vt::update::offset) = 0xF1017010;
        OnGuestStack<GameString> name("a name that is longer than eleven letters");
        scene = create<PlayScene>(name.get());
        // From here on the first scene uses the table built above: destroy is copied from an
        // existing table, while update holds the number under which GUEST_FUNCTION registers
        // update_scene.
        scene->first_scene->vtable = kSceneTable;
    }

    // The casts check nothing, so this holds only while the start-up sequence is the first of the
    // scene's actions.
    StartupSequence* startup() { return static_cast<StartupSequence*>(static_cast<TaskNode*>(scene->actions.head)); }

    // -> the colour that covers the whole screen, in front of all else
    u32 frame() {
        current_draw_buffer_large->reset();
        current_draw_buffer_small->reset();
        scene->tick();
        current_draw_buffer_small->sort();
        if (current_draw_buffer_small->count == 0) return kNothing;
        // After sorting, the last command is the one in front. Its first word tells the kind, and
        // the body follows.
        be_u32* front = current_draw_buffer_small->index[current_draw_buffer_small->count - 1].record;
        return *front == DrawCommandBuffer::kRect ? u32(reinterpret_cast<FillRect*>(front + 1)->colour) : kNothing;
    }
    u32 frames_until_scene() {
        u32 frames = 0, cover = 0;
        while (scene_updates == 0 && frames < 2000) {
            u32 last = cover;
            cover = frame();
            ++frames;
            // When the scene has just had its first update, the frame before it must have been
            // covered in opaque black. The limit of 2000 ends the loop if the scene never starts.
            EXPECT_TRUE(!scene_updates || last == 0x000000FF) << "the screens end in black";
        }
        return frames;
    }

    PlayScene* scene;
};

}  // namespace

GUEST_FUNCTION(F1017010, update_scene)

TEST_F(PlayScenes, TheStartUpScreensEndWithAButtonOrByThemselves) {
    for (u32 i = 0; i < 100; ++i) frame();
    EXPECT_EQ(scene_updates, 0);
    // Held now and in the previous frame is not a press, so the screens go on.
    startup()->channel->held = startup()->channel->previous = kAButton;  // held all the time
    for (u32 i = 0; i < 10; ++i) EXPECT_EQ(frame(), kNothing);
    // With the previous state cleared, the same held button counts as pressed and cuts the wait to
    // under 60 frames, against more than 200 without a button.
    startup()->channel->previous = 0;
    EXPECT_LT(frames_until_scene(), 60);

    scene->first_scene = nullptr;
    delete_node(scene);
    EXPECT_FALSE(hit_list);
    EXPECT_FALSE(screen_fader);
}

TEST_F(PlayScenes, EachFrameHasItsOwnHits) {
    EXPECT_GT(frames_until_scene(), 200);
    for (u32 i = 0; i < 3; ++i) {
        // Cleared in each round, so that the 3 can only come from the hit of this frame.
        target->hit_strength = 0;
        frame();
        EXPECT_EQ(target->hit_strength, 3);
        EXPECT_EQ(attacker->hit_partner, target);
    }
    EXPECT_EQ(current_draw_buffer_large->count, 2);  // the bands

    u32 updates = scene_updates;
    // A paused scene adds no boxes and so gets no hits, but the bands are still drawn.
    scene->first_scene->pause();
    target->hit_strength = 0;
    frame();
    EXPECT_EQ(scene_updates, updates);
    EXPECT_EQ(target->hit_strength, 0);
    EXPECT_EQ(current_draw_buffer_large->count, 2);
}

TEST_F(PlayScenes, ColourTablesTurnGreyInsideTheirFile) {
    auto* ranges = static_cast<be_u32*>(game_new(4 * sizeof(be_u32)));
    ranges[0] = 3, ranges[1] = 5;
    auto* ramps = at<be_u32>(0x80230F00);
    // Pairs of a first table and the address of its colour range, ended by a pair of zeros. The
    // range 3 to 5 includes both ends, as the checks of colours 2, 3, 5 and 6 show.
    ramps[0] = 96, ramps[1] = address_of(ranges);
    ramps[2] = 448, ramps[3] = address_of(ranges);  // only its first tables are there
    ramps[4] = ramps[5] = 0;
    // Loads the same colours but stays apart from the global manager that the scene changes, so it
    // keeps the values from before.
    PaletteManager* plain = create<PaletteManager>(0);
    plain->load("2#colours.bin");
    palette_manager = create<PaletteManager>(0);
    OnGuestStack<GameString> name;
    create<PlayScene>(name.get());
    // The list lies at a fixed address and would outlast the test, so its first pair is emptied
    // for scenes created later.
    ramps[0] = ramps[1] = 0;

    for (u32 step : {0, 1, 16, 31}) {
        for (u32 i : {2, 3, 5, 6}) {
            s32 before = plain->source_table(96 + step)[i].green;
            // The share of grey grows with the square of the step. At step 16 it is (16 / 31)^2,
            // about 0.27, so a green of 200 moves towards 32 and becomes about 155; step 31
            // reaches 32.
            f32 part = i == 3 || i == 5 ? std::pow(f32(step) / 31, 2.0f) : 0;
            EXPECT_NEAR(palette_manager->source_table(96 + step)[i].green, f32(before) + f32(32 - before) * part, 1);
        }
    }
    EXPECT_EQ(palette_manager->source_table(456)[7].red, 255 - plain->source_table(456)[7].red);
    EXPECT_EQ(palette_manager->source_table(456)[0].red, plain->source_table(456)[0].red);
}
