#include "guest/kernel/heap.h"
#include "guest/stage_runtime/hit_list.h"

#include <benchmark/benchmark.h>

#include <random>

// The collision pass of a frame with so many boxes of that size; at 1280 all of them meet. Everybody attacks and can be
// hit, and half of them are on the player's side.

static void BM_collide(benchmark::State& state) {
    u32 boxes = u32(state.range(0)), size = u32(state.range(1));
    auto* list = create<HitList>(HitList::kCapacity);
    std::vector<SimpleObject*> objects;
    std::mt19937 random(1);
    for (u32 i = 0; i < boxes; i += 2) {
        auto* object = static_cast<SimpleObject*>(game_new(sizeof(SimpleObject)));
        object->vtable = SimpleObject::kTable;
        objects.push_back(object);
        s32 x = s32(random() % 640), y = s32(random() % 480), half = s32(size / 2);
        for (HitRole role : {kTarget, kAttack})
            list->add_unclipped({object, random() % 2, role, {x - half, y - half, x + half, y + half}, 1});
    }
    for (auto _ : state) list->collide();
    state.SetItemsProcessed(state.iterations() * boxes * (boxes - 1) / 2);  // pairs
    state.SetComplexityN(state.range(0));
    for (SimpleObject* object : objects) game_delete(object);
    list->destroy(1);
}
BENCHMARK(BM_collide)
    ->ArgsProduct({{64, 128, 256, 512, 1024}, {24}})
    ->Complexity(benchmark::oNSquared)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(BM_collide)->Args({1024, 1280})->Unit(benchmark::kMicrosecond);
