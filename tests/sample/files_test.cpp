#include "guest/data/file_manager.h"
#include "guest/data/loaded_file.h"
#include "guest/data/palette_manager.h"
#include "guest/platform/tpl.h"
#include "runtime/core/game_folder.h"
#include "tests/support/sample_game.h"

#include <gtest/gtest.h>

#include <cstring>

// The sample's files, as the game's loader gives them to the game.
class SampleFiles : public testing::Test {
protected:
    void SetUp() override {
        game_folder = sample_game();
        file_system_static_init();
    }
};

TEST_F(SampleFiles, PicturesUnpackToTheirFullSize) {
    for (const char* path : {"2#font.bmp", "2#sprites0.bmp", "2#sprites6.bmp", "2#splash.bmp", "2#sky.bmp"}) {
        LoadedFile file(path);
        ASSERT_TRUE(file.data()) << path;
        u32 size;
        std::memcpy(&size, file.data() + 2, sizeof size);
        EXPECT_EQ(std::string(file.data(), file.data() + 2), "BM") << path;
        EXPECT_EQ(file.size(), size) << path;
    }
}

TEST_F(SampleFiles, ColourTablesWithoutTintAreTheSame) {
    LoadedFile file("2#colours.bin");
    ASSERT_EQ(file.size(), 457 * 256 * sizeof(SourceColour));
    auto* first = reinterpret_cast<SourceColour*>(file.data());
    EXPECT_EQ(std::memcmp(first, first + 322 * 256, 256 * sizeof(SourceColour)), 0);
    EXPECT_NE(std::memcmp(first, first + 321 * 256, 256 * sizeof(SourceColour)), 0);
}

TEST_F(SampleFiles, TitleHasTwoFullScreens) {
    LoadedFile file("2#title.tpl");
    ASSERT_TRUE(file.data());
    auto* title = reinterpret_cast<TplFile*>(file.data());
    ASSERT_TRUE(tpl_bind(title, file.size()));
    for (u32 i : {0, 1}) {
        TplImage* image = tpl_get_descriptor(title, i)->image;
        EXPECT_EQ(image->width, 640);
        EXPECT_EQ(image->height, 480);
    }
}
