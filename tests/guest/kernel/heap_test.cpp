/*
 * Drives both heaps through a random mix of allocations and releases and checks address,
 * alignment, contents and overlap of the blocks given out. A map ordered by address keeps the
 * record of what is held, so the neighbours of a new block are found by lower_bound. The largest
 * block obtainable before and after shows whether the free space has joined up again.
 */
#include "guest/kernel/heap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <map>
#include <random>
#include <vector>

namespace {

// The largest block that the heap can give.
u32 largest_block(void* (*allocate)(u32), void (*release)(void*)) {
    u32 size = 0;
    // Builds the size bit by bit from 64 MiB down to 1 byte; a step is kept if a block of that
    // size is given. With 5 bytes to give, 4 is kept, 4 + 2 is refused and 4 + 1 is kept. Each
    // trial block goes back before the next trial.
    for (u32 step = 1 << 26; step; step /= 2) {
        if (void* block = allocate(size + step)) {
            release(block);
            size += step;
        }
    }
    return size;
}

struct Held {
    u32 size;
    u8 mark;  // fills the block
};

bool all(const u8* block, const Held& held) {
    // Comparing the block with itself one byte on shows that neighbouring bytes are equal, so the
    // first byte speaks for the rest. Size 0 must return early, since there is no byte to read.
    return held.size == 0 || (block[0] == held.mark && std::memcmp(block, block + 1, held.size - 1) == 0);
}

}  // namespace

// Many blocks come and go while each holds its own mark; in the end the heap is whole again.
TEST(Heap, RandomWorkload) {
    struct {
        void* (*allocate)(u32);
        void (*release)(void*);
        Address start, end;
    } heaps[] = {{heap_a_alloc, heap_a_free, kMem1, kMem1 + kMem1Size},
                 {heap_b_alloc, heap_b_free, kMem2, kMem2 + kMem2Size}};
    for (auto& heap : heaps) {
        std::mt19937 random(heap.start);
        u32 whole = largest_block(heap.allocate, heap.release);
        EXPECT_GT(whole, (heap.end - heap.start) / 2);
        std::map<u8*, Held> blocks;
        u32 held = 0, refused = 0;
        auto release = [&](auto block) {
            ASSERT_TRUE(all(block->first, block->second)) << "somebody wrote into block " << address_of(block->first);
            held -= block->second.size;
            heap.release(block->first);
            // Erasing comes last, as it invalidates the iterator that the lines above read.
            blocks.erase(block);
        };
        for (int step = 0; step < 60000; ++step) {
            bool grow = step / 10000 % 2 == 0;  // fills up, and empties again
            if (!blocks.empty() && random() % 10 >= (grow ? 3 : 7)) {
                auto block = blocks.lower_bound(at<u8>(heap.start + random() % (heap.end - heap.start)));
                release(block == blocks.end() ? blocks.begin() : block);
                continue;
            }
            u32 size = random() % (random() % 50 ? 2000 : whole / 16);
            u8* block = static_cast<u8*>(heap.allocate(size));
            if (!block) {
                // Free space in pieces may refuse a large block, so a refusal counts as wrong only
                // while held and size together are at most a quarter of the heap.
                EXPECT_GT(held + size, whole / 4) << "refused though there is room";
                ++refused;
                continue;
            }
            Address address = address_of(block);
            ASSERT_EQ(address % 32, 0u);
            ASSERT_TRUE(address >= heap.start && address + size <= heap.end);
            ASSERT_TRUE(all(block, {size, 0})) << "a new block isn't empty";
            auto after = blocks.lower_bound(block);
            ASSERT_TRUE(after == blocks.end() || block + size <= after->first);
            ASSERT_TRUE(after == blocks.begin() || std::prev(after)->first + std::prev(after)->second.size <= block);
            Held mark{size, u8(random())};
            std::fill_n(block, size, mark.mark);
            blocks[block] = mark;
            held += size;
        }
        EXPECT_GT(refused, 0u) << "the heap was never full";
        while (!blocks.empty()) release(blocks.begin());
        EXPECT_EQ(largest_block(heap.allocate, heap.release), whole);
    }
}

TEST(Heap, NewTakesTheFirstHeapThenTheSecond) {
    std::vector<void*> blocks;
    // Ends with the first block from the second heap, when the first has no 1 MiB left to give.
    do blocks.push_back(game_new(1 << 20));
    while (address_of(blocks.back()) < kMem2);
    EXPECT_GT(blocks.size(), 10u);
    EXPECT_EQ(heap_a_alloc(1 << 20), nullptr);
    void* empty = game_new(0);
    EXPECT_NE(empty, nullptr);
    for (void* block : blocks) game_delete(block);
    game_delete(empty);
    game_delete(nullptr);
    void* block = game_new(1 << 20);
    EXPECT_LT(address_of(block), kMem2);
    game_delete(block);
}
