#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <type_traits>

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using u32 = std::uint32_t;
using u64 = std::uint64_t;
using s8 = std::int8_t;
using s16 = std::int16_t;
using s32 = std::int32_t;
using s64 = std::int64_t;
using f32 = float;
using f64 = double;

constexpr u8 byte_swap(u8 x) { return x; }
constexpr u16 byte_swap(u16 x) { return __builtin_bswap16(x); }
constexpr u32 byte_swap(u32 x) { return __builtin_bswap32(x); }
constexpr u64 byte_swap(u64 x) { return __builtin_bswap64(x); }

template<std::size_t size> struct UnsignedOf;
template<> struct UnsignedOf<1> { using type = u8; };
template<> struct UnsignedOf<2> { using type = u16; };
template<> struct UnsignedOf<4> { using type = u32; };
template<> struct UnsignedOf<8> { using type = u64; };

// A big-endian number in memory. It reads and writes like a T.
template<class T> struct Big {
    using Bits = typename UnsignedOf<sizeof(T)>::type;

    Big() = default;
    constexpr Big(T value) : bits(byte_swap(std::bit_cast<Bits>(value))) {}
    constexpr operator T() const { return std::bit_cast<T>(byte_swap(bits)); }

    constexpr Big& operator+=(T x) { return *this = T(*this + x); }
    constexpr Big& operator-=(T x) { return *this = T(*this - x); }
    constexpr Big& operator*=(T x) { return *this = T(*this * x); }
    constexpr Big& operator/=(T x) { return *this = T(*this / x); }
    constexpr Big& operator&=(T x) requires std::is_integral_v<T> { return *this = T(*this & x); }
    constexpr Big& operator|=(T x) requires std::is_integral_v<T> { return *this = T(*this | x); }
    constexpr Big& operator^=(T x) requires std::is_integral_v<T> { return *this = T(*this ^ x); }
    constexpr Big& operator++() { return *this += T(1); }
    constexpr Big& operator--() { return *this -= T(1); }
    constexpr T operator++(int) {
        T old = *this;
        ++*this;
        return old;
    }
    constexpr T operator--(int) {
        T old = *this;
        --*this;
        return old;
    }

    Bits bits;
};

// Files from elsewhere are little-endian: reads one number of them, or turns whole records in place.
constexpr u32 little_endian(const u8* bytes) { return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | u32(bytes[3]) << 24; }
template<class... T> constexpr void swap_bytes(Big<T>&... numbers) { ((numbers.bits = byte_swap(numbers.bits)), ...); }

using be_u16 = Big<u16>;
using be_u32 = Big<u32>;
using be_u64 = Big<u64>;
using be_s16 = Big<s16>;
using be_s32 = Big<s32>;
using be_f32 = Big<f32>;

// What a stored value becomes once it is read: a Big<T> is a T, anything else stays itself.
template<class T> struct NativeOf { using type = T; };
template<class T> struct NativeOf<Big<T>> { using type = T; };
template<class T> using Native = typename NativeOf<T>::type;

// Some bits of a big-endian word, counted from the lowest: a small number among others in a union over the same word.
template<u32 first, u32 count> struct BitField {
    static constexpr u32 kMask = (1u << count) - 1;

    BitField() = default;
    BitField& operator=(const BitField& other) { return *this = u32(other); }
    BitField& operator=(u32 value) {
        word = (word & ~(kMask << first)) | (value & kMask) << first;
        return *this;
    }
    operator u32() const { return word >> first & kMask; }
    BitField& operator+=(u32 x) { return *this = *this + x; }
    BitField& operator-=(u32 x) { return *this = *this - x; }
    BitField& operator|=(u32 x) { return *this = *this | x; }

    be_u32 word;
};
