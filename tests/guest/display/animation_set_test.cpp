/*
 * Checks that animation files are either refused by convert or can be used without harm, and that
 * the geometry of parts comes out right. load_and_use places a file against the end of the locked
 * cache, converts it, and hands an accepted one to use, which calls the set and a ModelInstance
 * with good and absurd numbers. Static counters record the outcomes, so the damage test can tell
 * that both happened. The other tests build small sets and look at single results.
 */
#include "guest/data/file_manager.h"
#include "guest/display/model_instance.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "tests/support/animations.h"
#include "tests/support/cached_files.h"
#include "tests/support/sample_game.h"

#include <benchmark/benchmark.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using Maker = AnimationFileMaker;

constexpr Rgba kWhite = 0xFFFFFFFF;

// Does everything that game code does with a set, with numbers in and out of range.
void use(AnimationSet* set) {
    s32 tags = 0;
    DrawCommandBuffer* buffer = draw_buffer_single;
    for (u32 animation : {0u, 1u, 2u, 3u, 0xFFFFFFFFu}) {
        for (u32 frame : {0u, 1u, 2u, 3u, 70000u, 0xFFFFFFFEu}) {
            // Emptied before each draw, so that commands from the many combinations don't pile up
            // in the buffer.
            buffer->reset();
            set->draw_frame(&draw_buffer_single, animation, frame, 0, {0, 0}, 0, {1, 1}, 30, kWhite, nullptr, 0);
            s32 duration = set->frame_duration(animation, frame);
            // A duration of -1 stands for a frame that doesn't exist; a different answer is only
            // allowed below the frame count.
            ASSERT_TRUE(duration == -1 || frame < set->frame_count(animation));
            for (u32 part : {0u, 1u, 0xFFFFu, 0xFFFFFFFFu}) {
                set->frame_geometry(animation, frame, part, 0, {1, 1}, kWhite, 0);
                if (Animation::Tag* tag = set->part_tag(animation, frame, part)) tags += tag->number;
            }
        }
        OnGuestStack<Vec2i> by{1, 1};
        set->offset_parts(animation, by);
        auto* model = create<ModelInstance>(0);
        model->animations = set;
        // Plays forwards by one and backwards by seven, so that both directions meet the damaged
        // data.
        for (f32 speed : {1.0f, -7.0f}) {
            model->play(s32(animation), kLoop, 0, speed);
            for (int i = 0; i < 4; ++i) model->draw();
        }
        game_delete(model);
    }
    // Gives the summed tag numbers a use, so the compiler can't drop the reads that the test is
    // about.
    benchmark::DoNotOptimize(tags);
}

class AnimationFiles : public testing::Test {
protected:
    void SetUp() override { draw_buffer_single = create<DrawCommandBuffer>(0x2000); }

    // The file ends where mapped memory ends, and what lies before it is watched.
    static void load_and_use(const std::vector<u8>& bytes) {
        constexpr u32 kWatched = 256;
        u8* end = at<u8>(kLockedCache) + kLockedCacheSize;
        u8* data = end - bytes.size();
        std::fill(data - kWatched, data, 0xA5);
        std::copy(bytes.begin(), bytes.end(), data);
        OnGuestStack<AnimationSet> set;
        set->data = reinterpret_cast<AnimationFile*>(data);
        set->size = u32(bytes.size());
        // Nothing but convert may touch the data until it has accepted the file; a refused one is
        // only counted.
        if (set->data->convert(set->size)) ++accepted, use(set);
        else ++refused;
        // A write in front of the file would have changed one of the 0xA5 bytes.
        ASSERT_TRUE(std::all_of(data - kWatched, data, [](u8 byte) { return byte == 0xA5; }));
    }

    // These are never reset, so the check for exactly one accepted file holds only while the good
    // file is the first one loaded in the process.
    static inline int accepted, refused;
};

}  // namespace

TEST_F(AnimationFiles, NoDamageLeadsOutOfTheFile) {
    const std::vector<u8> good = Maker::make({{{{4}, {2, {{}, {}, {}}}}}, {{{3, {{}, {}}}, {1}}, true}, {{{5, {}}}}});
    load_and_use(good);
    ASSERT_EQ(accepted, 1);

    // Each shorter beginning of the file, from no bytes to all but the last, has to be refused.
    for (std::size_t size = 0; size < good.size(); ++size) load_and_use({good.begin(), good.begin() + s64(size)});
    EXPECT_EQ(refused, good.size());

    for (std::size_t bit = 0; bit < good.size() * 8; ++bit) {
        std::vector<u8> bytes = good;
        // Flips a single bit: number 13 is bit 5 of byte 1, so that byte is changed by 0x20.
        bytes[bit / 8] ^= u8(1 << bit % 8);
        load_and_use(bytes);
    }
    // The fixed seed yields the same damaged files in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int i = 0; i < 20000; ++i) {
        std::vector<u8> bytes = good;
        // Overwrites one to six bytes with values from 0 to 8; the same byte may be hit twice.
        for (u32 changes = 1 + random() % 6; changes > 0; --changes) bytes[random() % bytes.size()] = u8(random() % 9);
        load_and_use(bytes);
    }
    // Without these bounds the loops could pass although use had hardly ever run, or hardly a file
    // had been refused.
    EXPECT_GT(accepted, 100);
    EXPECT_GT(refused, 1000);
}

TEST_F(AnimationFiles, NumbersCanShareAnAnimation) {
    std::vector<u8> bytes = Maker::make({{}, {{{4}}}, {{{7}}}});
    // Copies the first offset over the third, so number 2 leads to the empty animation 0 and
    // reports no frames instead of its own one.
    std::copy_n(&bytes[offsetof(AnimationFile, offsets)], 4, &bytes[offsetof(AnimationFile, offsets) + 8]);
    OnGuestStack<AnimationSet> set;
    set->data = static_cast<AnimationFile*>(game_new_array(u32(bytes.size())));
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<u8*>(+set->data));
    ASSERT_TRUE(set->data->convert(u32(bytes.size())));
    EXPECT_EQ(set->frame_count(0), 0);
    EXPECT_EQ(set->frame_duration(1, 0), 4);
    EXPECT_EQ(set->frame_count(2), 0);
}

// The constructor has to end the process, so each path runs as a death test, and the path must
// appear in the error output. One file doesn't exist; the other opens but holds only zeros.
TEST_F(AnimationFiles, AGameWithoutItsAnimationsStopsWithAMessage) {
    game_folder = sample_game();
    file_system_static_init();
    CachedFiles files;
    files.put("zeros.bin", std::string(4096, '\0'));
    for (const char* path : {"missing.bin", "zeros.bin"})
        EXPECT_EXIT(OnGuestStack<AnimationSet>()->construct(path), testing::ExitedWithCode(kStartFailure), path);
}

TEST(AnimationGeometry, PartsKeepTheirPlacesInATurnedAndScaledModel) {
    struct Case {
        const char* what;
        u32 flags;
        Vec2 scale;
        f32 rotation;
        Vec2 position;
        f32 part_rotation;
    };
    // The part's place (10, 4) is scaled first and then turned. At 36.87 degrees, with cosine 0.8
    // and sine 0.6, x is 8 - 2.4 = 5.6 and y is 6 + 3.2 = 9.2. The part's own 30 degrees are added
    // to the model's turn, but subtracted under a single mirror: 90 - 30 = 60.
    const Case cases[] = {
        {"as it is", 0, {1, 1}, 0, {10, 4}, 30},
        {"scaled", 0, {3, 2}, 0, {30, 8}, 30},
        {"mirrored model", 0, {-1, 1}, 0, {-10, 4}, 30},
        {"quarter turn", 0, {1, 1}, 90, {-4, 10}, 120},
        {"half turn", 0, {1, 1}, 180, {-10, -4}, 210},
        {"three quarters", 0, {1, 1}, 270, {4, -10}, 300},
        {"a little", 0, {1, 1}, 36.869898f, {5.6f, 9.2f}, 66.869898f},
        {"one mirror turns the other way", kMirrorX, {1, 1}, 90, {-4, 10}, 60},
        {"two mirrors are a half turn", kMirrorX | kMirrorY, {1, 1}, 90, {-4, 10}, 120},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        AnimationSet* set =
            Maker::load({{{{1, {{}, {.flags = c.flags, .width = 12, .x = 10, .y = 4, .angle = 30, .image = 2}}}}}});
        DrawCommand command = set->frame_geometry(0, 0, 1, 5, c.scale, kWhite, c.rotation);
        EXPECT_NEAR(command.position.x, c.position.x, 1e-5);
        EXPECT_NEAR(command.position.y, c.position.y, 1e-5);
        EXPECT_FLOAT_EQ(command.rotation, c.part_rotation);
        EXPECT_EQ(command.scale.x, c.scale.x);
        // The pivot is half the width of 12, and the texture is the base 5 plus image 2.
        EXPECT_EQ(command.pivot.x, 6);
        EXPECT_EQ(command.texture, 7);
        set->destroy(1);
    }
}
