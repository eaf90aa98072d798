#include "runtime/core/call.h"
#include "guest/kernel/heap.h"
#include "guest/kernel/lists.h"
#include "runtime/core/log.h"

#include <gtest/gtest.h>

#include <thread>

static void known() {}
GUEST_FUNCTION(8022F100, known)

// A node whose table is the given one.
static LockedList* list_of_node(Address table) {
    LockedList* list = make_parallel_list(0);
    list->append(create<TaskNode>(table));
    return list;
}

TEST(Call, AWrongSlotIsNamedWithItsCaller) {
    constexpr Address kTable = 0x80222000;
    at<be_u32>(kTable)[2] = 0x80222222;
    EXPECT_EXIT(list_of_node(kTable)->clear(), testing::ExitedWithCode(kNoFunction),
                "no function at 80222222, slot 8 of the table at 80222000, called by LockedList::clear.. .lists.cpp");
    at<be_u32>(kTable)[3] = 0x80222224;
    constexpr Member kVirtual{0, 12, 0};
    EXPECT_EXIT(kVirtual.call(list_of_node(kTable)->head), testing::ExitedWithCode(kNoFunction),
                "no function at 80222224, slot 12 of the table at 80222000, ");
}

TEST(Call, AWrongTableIsNamedWithItsCaller) {
    EXPECT_EXIT(
        list_of_node(0x12340000)->clear(), testing::ExitedWithCode(kAbort),
        "unmapped guest address 12340008\n.*slot 8 of the table at 12340000\n.*in LockedList::clear.. .lists.cpp");
}

static int call_on(const volatile int* callers) {
    volatile int own = *callers;
    return own ? call_on(&own) + own : 0;
}

// After such calls the callers may not be found, but a save that is being written is finished.
TEST(Call, AWrongHostAddressAndAFullStackEndTheProgramInOrder) {
    volatile std::uintptr_t nowhere = 0x1234;
    volatile int for_ever = 1;
    at_exit_run([] { std::fputs("in order", stderr); });
    EXPECT_EXIT(reinterpret_cast<void (*)()>(nowhere)(), testing::ExitedWithCode(kAbort), "address 0x1234\n.*in order");
    EXPECT_EXIT(call_on(&for_ever), testing::ExitedWithCode(kAbort), "Segmentation fault.*\n.*in order");
}

TEST(Call, NothingKeepsTheProgramFromEnding) {
    EXPECT_EXIT((at_exit_run([] { pause(); }), quit(kQuit)), testing::KilledBySignal(SIGALRM), "");
}

TEST(Call, AFaultIsToldAboutThoughAnotherThreadHasOneMeanwhile) {
    auto write_nowhere = [] { *at<be_u32>(0x12340000) = 1; };
    EXPECT_EXIT((std::thread(write_nowhere).detach(), write_nowhere()), testing::ExitedWithCode(kAbort),
                "address 12340000\n.*.abort. in ");
}

TEST(Call, AnAddressIsInsideAFunctionUntilThatReturns) {
    constexpr u32 kNoOperation = 0x60000000, kReturn = 0x4E800020;
    auto* code = at<be_u32>(0x8022F100);
    for (u32 i = 0; i < 4; ++i) code[i] = kNoOperation;
    EXPECT_EXIT(call_address<void>(0x8022F108), testing::ExitedWithCode(kNoFunction),
                "no function at 8022F108, inside known, called by");
    code[1] = kReturn;
    EXPECT_EXIT(call_address<void>(0x8022F108), testing::ExitedWithCode(kNoFunction),
                "no function at 8022F108, called by");
}
