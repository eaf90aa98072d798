#include "guest/app/table_functions.h"
#include "guest/app/system_manager.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

// As in a real executable, where the tables hold addresses that nobody else knows.
TEST(TableFunctions, AreEnteredWhereTheTablesPoint) {
    constexpr Address kFinish = 0x80222000, kDelete = 0x80222010, kNothing = 0x80222020;
    constexpr Address kStep = 0x80222030, kRun = 0x80222040;
    at<Member>(0x8029EC48)->function = kFinish;
    at<be_u32>(Delegate::kTable)[2] = kDelete;
    at<be_u32>(Delegate::kTable)[4] = kNothing;
    at<be_u32>(0x8029ED20)[0] = 0;  // a place that holds nothing
    at<be_u32>(FrameworkObject::kTable)[5] = at<be_u32>(SystemManager::kTable)[5] = kStep;  // inherited
    at<be_u32>(SystemManager::kTable)[3] = kRun;
    register_table_functions();

    auto* target = wait(1);
    Delegate* delegate = finish_later(target);
    delegate->run_late();
    delegate->tick();
    EXPECT_EQ(target->state, kFinished);
    delete_node(delegate);
    EXPECT_EQ(function_at(0), nullptr);
    EXPECT_STREQ(function_at(kStep)->name, "TaskNode::nothing");
    EXPECT_STREQ(function_at(kRun)->name, "SystemManager::run");
    register_table_functions();  // finds all of them there
}
