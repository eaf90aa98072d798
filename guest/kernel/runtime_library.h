#pragma once

#include "guest/kernel/heap.h"
#include "runtime/core/loops.h"

#include <functional>

// What the game's compiler brought along.

// The T in an object, base classes included, or null: cast<PlayerObject>(object). T names its type record:
//     static constexpr Address kType = 0x803986C8;
void* cast_to(Object* object, Address type);
template<class T> T* cast(Object* object) { return static_cast<T*>(cast_to(object, T::kType)); }

// Arrays of objects. Elements without construct or destroy need none.
template<class T> void __construct_array(T* first, u32 count) {
    if constexpr (requires { first->construct(); })
        for (T& element : each(first, count)) element.construct();
}
template<class T> void __destroy_arr(T* first, u32 count) {
    if constexpr (requires { first->destroy(-1); })
        for (T& element : each(first, count)) element.destroy(-1);
}

// The same in a block of their own, whose first 16 bytes keep the count.
constexpr u32 kArrayHead = 16;

template<class T> T* __construct_new_array(u32 count) {
    u8* block = static_cast<u8*>(game_new_array(kArrayHead + count * u32(sizeof(T))));
    *reinterpret_cast<be_u32*>(block) = count;
    T* first = reinterpret_cast<T*>(block + kArrayHead);
    __construct_array(first, count);
    return first;
}
template<class T> void __destroy_new_array(T* first) {
    if (!first) return;
    u8* block = reinterpret_cast<u8*>(first) - kArrayHead;
    __destroy_arr(first, *reinterpret_cast<be_u32*>(block));
    game_delete_array(block);
}

// Global objects are destroyed when the game's main function has returned, the newest first.
void at_program_end(std::function<void()> action);
void destroy_global_objects();
template<class T> void __register_global_object(T* object) {
    at_program_end([object] { object->destroy(-1); });
}
