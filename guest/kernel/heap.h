#pragma once

#include "runtime/core/call.h"

#include <utility>

// The game's two heaps: A in the first memory, B in the second. Blocks are aligned to 32 bytes and start as zeros.

void* game_new(u32 size);        // from A, else from B, else the game panics: never null
void* game_new_array(u32 size);  // the same
void game_delete(void* block);   // null is ignored, here and below
void game_delete_array(void* block);

void* heap_a_alloc(u32 size);  // null when there is no room
void heap_a_free(void* block);
void* heap_b_alloc(u32 size);
void heap_b_free(void* block);
void heap_b_dlfree(void* block);
void* heap_global_object();  // the allocator record that the game hands to the archive reader

template<class T, class... A> T* create(A&&... arguments) {
    T* object = static_cast<T*>(game_new(sizeof(T)));
    object->construct(std::forward<A>(arguments)...);
    return object;
}

// One of several constructors, where a guest address leads to it:
//     GUEST_FUNCTION(80032D90, constructor<RenderPassObject, PlayStage*, const Vec2&, const PlacementRecord*>)
template<class T, class... A> void constructor(T* object, A... arguments) { object->construct(arguments...); }
