#pragma once

#include "guest/kernel/scheduler.h"

// A scheduler of the test's own. What reads the controllers comes anew with the first reader, with its hooks there.
inline void start_input_anew() {
    constexpr Address kStarted[] = {0x8039A9D8, 0x8039A944};
    scheduler_create();
    for (Address started : kStarted) *at<u8>(started) = 0;
}
