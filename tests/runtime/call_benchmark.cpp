#include "guest/kernel/lists.h"

#include <benchmark/benchmark.h>

// What the idiom costs: an indirect guest call against a C++ virtual one, and a guest field against a plain load with
// a byte swap.

namespace {

constexpr Address kTable = 0x80240000, kObject = 0x80240100;

struct Counter : TaskNode {
    be_u32 value;
    void step(s32 by);
    struct vt {
        using step = Slot<8, void(s32)>;
    };
};

struct HostCounter {
    virtual ~HostCounter() = default;
    virtual void step(s32 by) = 0;
    u32 value = 0;
};
struct HostCounterA : HostCounter {
    void step(s32 by) override;
};

}  // namespace

GUEST_FUNCTION(8022F000, Counter::step)
[[gnu::noinline]] void Counter::step(s32 by) { value += u32(by); }
[[gnu::noinline]] void HostCounterA::step(s32 by) { value = byte_swap(byte_swap(value) + u32(by)); }

static void BM_host_virtual_call(benchmark::State& state) {
    HostCounterA counter;
    HostCounter* object = &counter;
    for (auto _ : state) {
        benchmark::DoNotOptimize(object);
        object->step(3);
    }
}
BENCHMARK(BM_host_virtual_call);

static void BM_guest_virtual_call(benchmark::State& state) {
    *at<be_u32>(kTable + 8) = 0x8022F000;
    Counter* object = at<Counter>(kObject);
    object->vtable = kTable;
    for (auto _ : state) {
        benchmark::DoNotOptimize(object);
        object->call<Counter::vt::step>(3);
    }
}
BENCHMARK(BM_guest_virtual_call);

template<class Word> static u32 sum(const Word* words) {
    u32 total = 0;
    for (u32 i = 0; i < 4096; ++i) total ^= total << 1 ^ u32(words[i]);
    return total;
}

static void BM_plain_load_with_swap(benchmark::State& state) {
    struct Plain {
        u32 bits;
        operator u32() const { return __builtin_bswap32(bits); }
    };
    static Plain words[4096];
    for (auto _ : state) benchmark::DoNotOptimize(sum(words));
}
BENCHMARK(BM_plain_load_with_swap);

static void BM_guest_field(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(sum(at<be_u32>(0x80300000)));
}
BENCHMARK(BM_guest_field);
