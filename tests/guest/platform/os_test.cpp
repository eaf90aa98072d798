/*
 * Compares the guest's clock and calendar with the host's, and runs a panic and a restart in child
 * processes, since both end the process that calls them.
 */
#include "guest/platform/os.h"

#include "tests/support/child.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

TEST(Time, IsTheHostsAndHasItsDate) {
    EXPECT_NEAR(f64(OSGetTime()) / kTicksPerSecond, f64(std::time(nullptr)), 2);

    // Without a fixed zone the expected hour would depend on where the tests run.
    setenv("TZ", "UTC", 1);
    tzset();
    OSCalendarTime date;
    OSTicksToCalendarTime(s64(1709210096) * kTicksPerSecond, &date);
    // The month counts from 0: February comes as 1 and needs the + 1.
    EXPECT_EQ(
        format_text("%d-%d-%d %d:%d:%d", {date.year, date.month + 1, date.day, date.hour, date.minute, date.second}),
        "2024-2-29 12:34:56");
}

TEST(Panic, EndsTheProgramWithItsMessage) {
    EXPECT_EXIT(OSPanic("video.cpp", 12, "mode %d", 7), testing::ExitedWithCode(kPanic), "mode 7 .video.cpp:12.");
}

// The new process is another run of the tests: it only writes down which there are.
TEST(Restart, StartsTheProgramWithTheSameArguments) {
    TemporaryFolder folder;
    std::string output = "--gtest_output=json:" + folder.path + "/tests.json";
    char program[] = "kestrix_tests", what[] = "--gtest_list_tests";
    char* arguments[] = {program, what, output.data(), nullptr};
    exit_code_of([&] {
        (void)!freopen("/dev/null", "w", stdout);
        program_arguments = arguments;
        OSRestart(0);
    });
    // The report's path stands in the arguments alone, so the file shows that the new process got
    // them.
    EXPECT_TRUE(folder.exists("tests.json"));
}
