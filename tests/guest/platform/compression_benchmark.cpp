#include "guest/platform/compression.h"

#include <benchmark/benchmark.h>

#include <random>
#include <string>

namespace {

// A megabyte of a recorded play, of text, or of noise.
std::string sample(int kind) {
    std::mt19937 generator(1);
    std::string bytes;
    while (bytes.size() < 1 << 20) {
        if (kind == 0) bytes.append(generator() % 30 + 1, char(1 << generator() % 6));
        else if (kind == 1) bytes += "stage " + std::to_string(generator() % 500) + " = boss, \"music\"\r\n";
        else bytes += char(generator());
    }
    return bytes.substr(0, 1 << 20);
}

void pack(benchmark::State& state) {
    std::string bytes = sample(int(state.range(0))), target(bytes.size(), 0);
    u32 size = 0;
    for (auto _ : state) size = lz_compress(bytes.data(), u32(bytes.size()), target.data());
    state.counters["packed"] = size;
}

void unpack(benchmark::State& state) {
    std::string bytes = sample(int(state.range(0))), packed(bytes.size(), 0);
    packed.resize(lz_compress(bytes.data(), u32(bytes.size()), packed.data()));
    for (auto _ : state)
        benchmark::DoNotOptimize(lz_uncompress(packed.data(), u32(packed.size()), bytes.data(), 1 << 20));
}

}  // namespace

BENCHMARK(pack)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);
BENCHMARK(unpack)->DenseRange(0, 1)->Unit(benchmark::kMillisecond);
