#include "guest/app/start.h"
#include "runtime/core/call.h"

#include <gtest/gtest.h>

#include <string>

static std::string order;
static void first() { order += "first "; }
static void second() { order += "second "; }
static void library() { order += "library "; }
GUEST_FUNCTION(80004010, first)
GUEST_FUNCTION(80004020, second)
GUEST_FUNCTION(800C4010, library)

TEST(Start, InitialisersWithoutAFunctionArePassedOver) {
    auto* table = at<be_u32>(0x80230320);
    be_u32 before[7];
    std::memcpy(before, table, sizeof before);
    const u32 entries[] = {0x80004020, 0x80004030, 0x800C4020, 0x800C4010, 0x80004010, 0, 0x80004010};
    for (int i = 0; i < 7; ++i) table[i] = entries[i];
    testing::internal::CaptureStderr();
    run_static_initialisers();
    std::string log = testing::internal::GetCapturedStderr();
    std::memcpy(table, before, sizeof before);
    EXPECT_EQ(order, "second library first ");
    EXPECT_TRUE(log.ends_with(": 80004030 800C4020\n")) << log;
}
