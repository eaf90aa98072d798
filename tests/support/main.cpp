#include "runtime/core/executable.h"
#include "runtime/core/threads.h"
#include "tests/support/sample_game.h"

#include <benchmark/benchmark.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

// Tests and benchmarks run as the first guest thread, with the sample game's executable loaded: virtual tables, state
// records and constants are there as in the game.
int main(int argc, char** argv) {
    memory_reserve();
    executable_load(sample_game() + "/main.dol");
    int result = 0;
    threads_start(
        [&] {
#ifdef BENCHMARKS
            benchmark::Initialize(&argc, argv);
            benchmark::RunSpecifiedBenchmarks();
#else
            testing::InitGoogleTest(&argc, argv);
            result = RUN_ALL_TESTS();
#endif
        },
        16, kFirstStack);
    std::fflush(nullptr);
    std::_Exit(result);  // the program's host threads, such as the retrace clock, go on until the end
}
