#include "guest/data/palette_manager.h"
#include "tests/support/cached_files.h"

#include <gtest/gtest.h>

TEST(PaletteManager, ConvertsWhatTheTablesHoldNow) {
    CachedFiles files;
    files.put("colours", std::string(3 * 1024 + 1000, '\xFF'));
    auto* manager = create<PaletteManager>(0);
    EXPECT_EQ(manager->convert(0), nullptr);
    manager->load("missing");
    EXPECT_EQ(manager->source_table(0), nullptr);

    testing::internal::CaptureStderr();
    manager->load("colours");
    EXPECT_NE(testing::internal::GetCapturedStderr().find("colours is damaged"), std::string::npos);
    SourceColour* table = manager->source_table(2);
    ASSERT_TRUE(table);
    EXPECT_EQ(table, manager->source_table(0) + 512);
    table[1] = {0x12, 0x34, 0x56, 0};
    table[2] = {7, 7, 7, 0};
    be_u16* palette = manager->convert(2);
    EXPECT_EQ(palette, manager->convert(0) + 512);
    EXPECT_EQ(palette[0], 0);
    EXPECT_EQ(palette[1], 0xA8C2);
    EXPECT_EQ(palette[2], 0x8000);
    EXPECT_EQ(palette[255], 0xFFFF);
    EXPECT_EQ(manager->convert(3), nullptr);  // the file ends within it
    EXPECT_EQ(manager->source_table(0xFFFFFFFF), nullptr);
    manager->disabled = 1;
    EXPECT_EQ(manager->convert(2), nullptr);
    manager->destroy(1);
}
