/*
 * Keeps elements in one heap block with a count and a capacity. Growth goes through reserve, which
 * moves the elements to a larger block, so pointers and references to elements don't outlive it.
 * Shrinking goes through resize and keeps the block; destroy is what frees it.
 */
#pragma once

#include "guest/kernel/heap.h"
#include "guest/platform/clib.h"
#include "runtime/core/loops.h"

#include <algorithm>

// The game's growing array, 12 bytes; GuestVector<Ptr<StageObject>> holds pointers. Zeros are an empty one, so a vector
// in a new object needs no constructor, but the object's destroy must destroy it.
template<class T> struct GuestVector {
    GuestVector() : elements(nullptr), count(0), capacity(0) {}
    GuestVector(const GuestVector& other) : GuestVector() {
        reserve(other.size());
        for (const T& element : other) push_back(element);
    }
    GuestVector(GuestVector&& other) : GuestVector() { swap(other); }
    ~GuestVector() { destroy(-1); }
    // The parameter is already a copy, so after the swap it takes the old elements away with it,
    // and assigning a vector to itself works.
    GuestVector& operator=(GuestVector other) {
        swap(other);
        return *this;
    }

    void construct() { ::new (this) GuestVector; }
    void* destroy(s32 flag) {
        clear();
        game_delete(elements);
        elements = nullptr, capacity = 0;
        if (flag > 0) game_delete(this);
        return this;
    }

    u32 size() const { return count; }
    bool empty() const { return count == 0; }
    T* data() const { return elements; }
    T& operator[](u32 i) const { return data()[i]; }
    T& front() const { return data()[0]; }
    T& back() const { return data()[count - 1]; }
    auto begin() const { return each<T>(data(), count).begin(); }
    auto end() const { return each<T>(data(), count).end(); }

    void push_back(T value) {
        // Grows by about three fifths, at least by one: 0, 1, 2, 3, 5, 8. The value was passed as
        // a copy, so it may come from this vector's own block.
        if (count == capacity) reserve(capacity + std::max(1u, 3 * (capacity + 1) / 5));
        ::new (data() + count) T(std::move(value));
        ++count;
    }
    void erase(u32 index) {
        // Keeps the order of the rest. index must be below count; the last place, moved from, is
        // then destroyed.
        std::move(data() + index + 1, data() + count, data() + index);
        --count;
        data()[count].~T();
    }
    void resize(u32 size) {
        reserve(size);
        while (count < size) ::new (data() + count++) T{};
        while (count > size) data()[--count].~T();
    }
    void clear() { resize(0); }
    void reserve(u32 room) {
        if (room <= capacity) return;
        // Keeps the byte size below from wrapping round in 32 bits.
        if (room > 0xFFFFFFFF / sizeof(T)) length_error();
        T* old = elements;
        T* moved = static_cast<T*>(game_new(room * u32(sizeof(T))));
        for (u32 i = 0; i < count; ++i) {
            ::new (moved + i) T(std::move(old[i]));
            old[i].~T();
        }
        elements = moved, capacity = room;
        game_delete(old);
    }

private:
    void swap(GuestVector& other) {
        std::swap(elements, other.elements);
        std::swap(count, other.count);
        std::swap(capacity, other.capacity);
    }

    Ptr<T> elements;
    be_u32 count, capacity;
};
static_assert(sizeof(GuestVector<be_u32>) == 12);
