#pragma once

#include "threads.h"

// Ranges for loops of guest code: each step is also the interrupt poll.

struct times {
    u32 count;

    struct Iterator {
        u32 i;
        u32 operator*() const { return i; }
        void operator++() {
            ++i;
            irq_check();
        }
        bool operator!=(const Iterator& end) const { return i != end.i; }
    };

    // A count from guest data may be negative: then there is nothing to do.
    constexpr explicit times(s32 n) : count(n > 0 ? u32(n) : 0) {}
    constexpr explicit times(u32 n) : count(n) {}
    Iterator begin() const { return {0}; }
    Iterator end() const { return {count}; }
};

// The elements of a guest table or array: for (be_u32& word : each(first, count)).
template<class T> struct each {
    T* first;
    u32 count;

    struct Iterator {
        T* element;
        T& operator*() const { return *element; }
        void operator++() {
            ++element;
            irq_check();
        }
        bool operator!=(const Iterator& end) const { return element != end.element; }
    };

    each(T* first_, u32 count_) : first(first_), count(count_) {}
    template<u32 n> explicit each(T (&array)[n]) : first(array), count(n) {}
    Iterator begin() const { return {first}; }
    Iterator end() const { return {first + count}; }
};
