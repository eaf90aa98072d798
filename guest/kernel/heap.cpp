#include "guest/kernel/heap.h"

#include "guest/platform/os.h"
#include "runtime/core/executable.h"
#include "runtime/core/log.h"

#include <bit>
#include <cstring>
#include <sanitizer/asan_interface.h>

namespace {

// Blocks lie side by side, each behind a header of one alignment unit. Free ones hang in lists by size class: four
// classes to each power of two, so the first block of a higher class always fits. Only the running guest thread gets
// here, and nothing in here lets another one run: no lock is needed. The address sanitizer, when built in, is told what
// nobody may touch: free memory, and the rest of a block beyond the bytes that were asked for.
struct Block {
    u32 size;      // with the header
    u32 previous;  // size of the block before; 0 for the first
    u32 is_free;
    Block *next_free, *previous_free;

    Block* after() { return reinterpret_cast<Block*>(reinterpret_cast<u8*>(this) + size); }
    Block* before() { return reinterpret_cast<Block*>(reinterpret_cast<u8*>(this) - previous); }
    u8* memory() { return reinterpret_cast<u8*>(this + 1); }
    void forbid() { ASAN_POISON_MEMORY_REGION(memory(), size - sizeof(Block)); }
    void allow() { ASAN_UNPOISON_MEMORY_REGION(memory(), size - sizeof(Block)); }
};
constexpr u32 kUnit = 32;
static_assert(sizeof(Block) == kUnit);

struct Heap {
    static constexpr u32 kClasses = 128;

    Block* free_blocks[kClasses] = {};

    explicit Heap(Arena arena) {
        Address start = (arena.start + kUnit - 1) & ~(kUnit - 1), end = arena.end & ~(kUnit - 1);
        Block* all = at<Block>(start);
        *all = {end - start - kUnit, 0, 0, nullptr, nullptr};
        *all->after() = {0, all->size, 0, nullptr, nullptr};  // the end: never free
        put(all);
    }

    static u32 size_class(u32 size) {
        u32 power = std::bit_width(size) - 1;
        return power * 4 + (size >> (power - 2) & 3);
    }

    void put(Block* block) {
        block->forbid();
        Block*& first = free_blocks[size_class(block->size)];
        block->is_free = 1;
        block->previous_free = nullptr;
        block->next_free = first;
        if (first) first->previous_free = block;
        first = block;
    }

    void take(Block* block) {
        if (block->next_free) block->next_free->previous_free = block->previous_free;
        if (block->previous_free) block->previous_free->next_free = block->next_free;
        else free_blocks[size_class(block->size)] = block->next_free;
        block->is_free = 0;
    }

    Block* find(u32 size) {
        u32 c = size_class(size);
        for (Block* block = free_blocks[c]; block; block = block->next_free)
            if (block->size >= size) return block;
        while (++c < kClasses)
            if (free_blocks[c]) return free_blocks[c];
        return nullptr;
    }

    void* allocate(u32 bytes) {
        if (bytes > kMem2Size) return nullptr;
        u32 size = (bytes + 2 * kUnit - 1) & ~(kUnit - 1);
        if (size < 2 * kUnit) size = 2 * kUnit;
        Block* block = find(size);
        if (!block) return nullptr;
        take(block);
        block->allow();
        if (u32 rest = block->size - size; rest >= 2 * kUnit) {
            block->size = size;
            Block* remainder = block->after();
            remainder->size = rest;
            remainder->previous = size;
            remainder->after()->previous = rest;
            put(remainder);
        }
        std::memset(block->memory(), 0, block->size - kUnit);
        ASAN_POISON_MEMORY_REGION(block->memory() + bytes, block->size - kUnit - bytes);
        return block->memory();
    }

    void release(void* memory) {
        Block* block = static_cast<Block*>(memory) - 1;
        if (block->is_free || block->after()->previous != block->size)
            return log_line("[heap] %08X is no block in use", address_of(memory));
        if (Block* after = block->after(); after->is_free) {
            take(after);
            block->size += after->size;
        }
        if (Block* before = block->before(); block->previous && before->is_free) {
            take(before);
            before->size += block->size;
            block = before;
        }
        block->after()->previous = block->size;
        put(block);
    }
};

// Both are set up by the first allocation, which static initialisers make before the game's main function runs.
Heap& heap_a() {
    static Heap heap(arena_mem1());
    return heap;
}

Heap& heap_b() {
    static Heap heap(arena_mem2());
    return heap;
}

}  // namespace

GUEST_FUNCTION(800B98F0, game_new)
void* game_new(u32 size) {
    if (void* block = heap_a_alloc(size)) return block;
    if (void* block = heap_b_alloc(size)) return block;
    fail(kPanic, "[OSPanic] both heaps are exhausted: %u bytes asked for", size);
}

GUEST_FUNCTION(800B99E0, game_new_array)
void* game_new_array(u32 size) { return game_new(size); }

GUEST_FUNCTION(800B9AD0, game_delete)
void game_delete(void* block) {
    if (address_of(block) < kMem2) heap_a_free(block);
    else heap_b_free(block);
}

GUEST_FUNCTION(800B9AF0, game_delete_array)
void game_delete_array(void* block) { game_delete(block); }

GUEST_FUNCTION(800B97D0, heap_a_alloc)
void* heap_a_alloc(u32 size) { return heap_a().allocate(size); }

GUEST_FUNCTION(800B9850, heap_a_free)
void heap_a_free(void* block) {
    if (block) heap_a().release(block);
}

GUEST_FUNCTION(800B9860, heap_b_alloc)
void* heap_b_alloc(u32 size) { return heap_b().allocate(size); }

GUEST_FUNCTION(800B98E0, heap_b_free)
void heap_b_free(void* block) {
    if (block) heap_b().release(block);
}

GUEST_FUNCTION(800B8FF0, heap_b_dlfree)
void heap_b_dlfree(void* block) { heap_b_free(block); }

GUEST_FUNCTION(800B9CD0, heap_global_object)
void* heap_global_object() { return at(0x8029EC20); }
