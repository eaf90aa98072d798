/*
 * Leaves the game in each way and checks the exit code and the text on stderr. EXPECT_EXIT runs
 * the case in a child process, so the tests go on afterwards.
 */
#include "guest/kernel/power.h"

#include <gtest/gtest.h>

#include <cstdio>

// Whatever way the game ends, a save in progress comes first.
TEST(Power, EveryWayOutWaitsForASave) {
    void (*const ways_out[])() = {[] { system_restart(1); }, system_return_to_menu, system_shutdown};
    for (auto way_out : ways_out) {
        auto leave_while_saving = [&] {
            nand_mutex_init();
            // This thread sleeps with the mutex held until the second one wakes it, so the text
            // appears only if the way out waits for the mutex.
            thread_create(
                [] {
                    OSLockMutex(&nand_mutex);
                    thread_sleep(0x80003000);
                    std::fputs("saved", stderr);
                    OSUnlockMutex(&nand_mutex);
                },
                10, 0x92000000);
            thread_create([] { thread_wake(0x80003000); }, 20, 0x92010000);
            way_out();
        };
        EXPECT_EXIT(leave_while_saving(), testing::ExitedWithCode(0), "saved");
    }
}

TEST(Power, AfterAFlashFailureTheGamePanics) {
    auto leave = [] {
        g_flash_error_byte = 1;
        system_restart(0);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(4), "flash");
}
