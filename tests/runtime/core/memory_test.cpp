#include "runtime/core/memory.h"

#include "runtime/core/log.h"
#include "tests/support/child.h"

#include <gtest/gtest.h>

TEST(Memory, AHostPointerInAGuestFieldEndsTheProgram) {
    be_u32 local;
    EXPECT_EQ(exit_code_of([&] { *at<Ptr<be_u32>>(kMem2) = &local; }), kAbort);
    EXPECT_EQ(exit_code_of([&] { *at<Ptr<be_u32>>(kMem2) = at<be_u32>(kMem2); }), 0);
    EXPECT_EQ(exit_code_of([&] { *at<Ptr<be_u32>>(kMem2) = nullptr; }), 0);
}
