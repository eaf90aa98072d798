#pragma once

#include "guest/data/game_params.h"
#include "guest/data/palette_manager.h"
#include "guest/kernel/mt_random.h"
#include "tests/support/animations.h"
#include "tests/support/cached_files.h"
#include "tests/support/course.h"
#include "tests/support/simple_player.h"
#include "tests/support/simple_stage.h"
#include "tests/support/sound.h"

#include <gtest/gtest.h>

// A picture of tile masks. Tile 1 is solid everywhere.
inline std::string solid_masks() {
    std::string bitmap(54 + 4 + 16 * 8, 1);
    std::memset(&bitmap[0], 0, 54);
    bitmap[18] = 16, bitmap[22] = bitmap[28] = 8, bitmap[46] = 1;
    return bitmap;
}

// An empty stage with a player that stands still. Every animation shows one frame for ten frames.
class StageTest : public testing::Test {
protected:
    void SetUp() override {
        files.put("2#masks.bmp", solid_masks());
        draw_buffer_single = create<DrawCommandBuffer>(0x8000);
        current_draw_buffer_large = create<DrawCommandBuffer>(0x8000);
        animation_set = AnimationFileMaker::load(std::vector<AnimationFileMaker::Animation>(201, {{{10}}}));
        game_params = GameParams{};
        game_params->bullet_limit = 100;
        game_params->bullet_speed = 2;
        create_sound();
        palette_manager = create<PaletteManager>(0);
        random_generator = create<MtRandom>();
        random_generator->seed(1);
        stage = create<SimpleStage>();
        player = create<SimplePlayer>(stage, Vec2{100, 240});
        stage->add_player(player);
    }

    void run_frames(u32 count) {
        while (count-- > 0) {
            draw_buffer_single->reset();
            current_draw_buffer_large->reset();
            stage->update();
        }
    }

    // Plays on, and tells the course of everything in the stage as one number. A class keeps that of its objects in its
    // test; who changes the rules of the play on purpose stores the new one.
    u32 course(u32 frames) {
        Course course;
        while (frames-- > 0) {
            run_frames(1);
            course.add_frame(stage);
        }
        return course.digest;
    }

    // How many random numbers the game drew since the last call, up to 623. Recorded plays depend on it.
    u32 draws() {
        u32 before = drawn;
        drawn = (625 - random_generator->left) % 624;
        return (drawn + 624 - before) % 624;
    }

    CachedFiles files;
    SimpleStage* stage;
    SimplePlayer* player;

private:
    u32 drawn = 0;
};

template<class T> std::vector<T*> nodes_of(LockedList* list) {
    std::vector<T*> found;
    for (TaskNode* node : nodes(*list))
        if (node->vtable == T::kTable) found.push_back(static_cast<T*>(node));
    return found;
}
