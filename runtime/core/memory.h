#pragma once

#include "types.h"

#include <string_view>

// Guest memory is one reservation of 4 GiB at a fixed host address, so a guest address becomes a host pointer with
// one addition, and a constant guest address is a constant host address. What isn't mapped can't be touched.

using Address = u32;

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr std::uintptr_t kGuestBase = 0x7e9000000000;  // they need what lies lower
#else
constexpr std::uintptr_t kGuestBase = 0x800000000;  // no libraries lie so low, and ARM kernels may end at 39 bits
#endif
constexpr u64 kGuestSpace = 1ull << 32;

constexpr Address kMem1 = 0x80000000, kMem1Size = 24 << 20;
constexpr Address kMem2 = 0x90000000, kMem2Size = 64 << 20;
constexpr Address kLockedCache = 0xE0000000, kLockedCacheSize = 64 << 10;

void memory_reserve();    // once, before anything touches guest memory
void catch_full_stack();  // of this thread: without it, endless calls end the program without a word

// Whether [address, address + size) is mapped guest memory.
bool memory_contains(Address address, u64 size);

template<class T = void> inline T* at(Address address) {
    return address ? reinterpret_cast<T*>(kGuestBase + address) : nullptr;
}

inline bool is_guest(const void* pointer) { return std::uintptr_t(pointer) - kGuestBase < kGuestSpace; }

[[noreturn]] void abort_at_host_pointer(const void* pointer);

// Only what lies in guest memory has a guest address.
inline Address address_of(const void* pointer) {
    if (!pointer) return 0;
    if (!is_guest(pointer)) [[unlikely]]
        abort_at_host_pointer(pointer);
    return Address(std::uintptr_t(pointer) - kGuestBase);
}

// A pointer stored in guest memory: the 4-byte guest address of a T.
template<class T> struct Ptr {
    Ptr() = default;
    Ptr(T* pointer) : address(address_of(pointer)) {}

    operator T*() const { return at<T>(address); }
    T* operator->() const { return reinterpret_cast<T*>(kGuestBase + address); }

    be_u32 address;
};
template<class T> struct NativeOf<Ptr<T>> { using type = T*; };

template<class T> constexpr bool kHasArrow = requires(T& x) { x.operator->(); };

// A variable of the game at its guest address. A Global<Ptr<T>> leads on to the T with ->.
template<class T> struct Global {
    Address address;

    T& get() const { return *reinterpret_cast<T*>(kGuestBase + address); }
    operator T&() const { return get(); }
    operator std::decay_t<Native<T>>() const requires(!std::is_same_v<Native<T>, T>) { return get(); }
    T* operator&() const { return &get(); }
    decltype(auto) operator->() const {
        if constexpr (kHasArrow<T>) return (get());
        else return &get();
    }
    const Global& operator=(const T& value) const {
        get() = value;
        return *this;
    }
    auto& operator[](u32 i) const requires std::is_array_v<T> { return get()[i]; }
};

// A value that the game's executable holds and nothing changes: a number, or a small record.
template<class T> struct Constant {
    using Stored = std::conditional_t<std::is_arithmetic_v<T>, Big<T>, T>;

    Address address;

    operator T() const { return get(); }
    operator const Stored&() const requires std::is_arithmetic_v<T> { return get(); }
    const Stored& get() const { return *reinterpret_cast<const Stored*>(kGuestBase + address); }
    T operator-() const requires std::is_arithmetic_v<T> { return -T(*this); }
};

// A table of them.
template<class T> struct Table {
    Address address;

    const T& operator[](u32 i) const { return begin()[i]; }
    const T* begin() const { return reinterpret_cast<const T*>(kGuestBase + address); }
};

// A text of the executable.
struct Text {
    Address address;

    operator const char*() const { return reinterpret_cast<const char*>(kGuestBase + address); }
    operator std::string_view() const { return static_cast<const char*>(*this); }
};
