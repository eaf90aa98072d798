#pragma once

#include <random>
#include <string>

// Calls test with copies of good bytes that end early, have wrong bits, or both; the same copies every time.
template<class F> void each_damaged(const std::string& good, F test) {
    std::minstd_rand random(1);
    for (int i = 0; i < 600; ++i) {
        std::string bytes = good;
        if (i % 3 != 0) bytes.resize(random() % bytes.size());
        if (i % 3 != 1)
            for (int flips = 1 + int(random() % 4); flips && !bytes.empty(); --flips)
                bytes[random() % std::min(bytes.size(), std::size_t(i % 2 ? 64 : bytes.size()))] ^=
                    char(1 << random() % 8);
        test(bytes);
    }
}
