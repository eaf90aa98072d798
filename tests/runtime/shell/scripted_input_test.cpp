#include "runtime/shell/scripted_input.h"
#include "runtime/shell/input.h"

#include <gtest/gtest.h>

TEST(ScriptedInput, GoodEntriesArePressesAndBadOnesAreNamed) {
    testing::internal::CaptureStderr();
    auto presses = script_parse("120:A,300:RIGHT+B*30,x:A,5:,5:FIRE,5:A*,7");
    std::string log = testing::internal::GetCapturedStderr();
    ASSERT_EQ(presses.size(), 2u);
    EXPECT_EQ(presses[0].first, 120u);
    EXPECT_EQ(presses[0].buttons, kA);
    EXPECT_EQ(presses[1].end, 330u);
    EXPECT_EQ(presses[1].buttons, kRight | kB);
    for (const char* bad : {"'x:A'", "'5:'", "'5:FIRE'", "'5:A*'", "'7'"})
        EXPECT_NE(log.find(bad), std::string::npos) << log;
}
