#pragma once

#include "guest/kernel/heap.h"

#include <string_view>

// The game's texts: 12 bytes. A short text lies in the object itself, a longer one in a block of the heap; both end
// with a zero character. Zeros are an empty text, so a text in a new object needs no constructor, but the object's
// destroy must destroy it.
template<class Char> struct TextBase {
    static constexpr u32 kInside = 12 / sizeof(Char) - 2;  // characters that a short text can have

    TextBase() : outside{} {}
    TextBase(const Char* text, u32 length) : TextBase() { replace(0, 0, text, text + length); }
    TextBase(const TextBase& other) : TextBase(other.c_str(), other.size()) {}
    TextBase(TextBase&& other) : outside(std::exchange(other.outside, {})) {}
    ~TextBase() { destroy(-1); }
    TextBase& operator=(TextBase other) {
        std::swap(outside, other.outside);
        return *this;
    }

    void* destroy(s32 flag);

    u32 size() const { return is_outside() ? u32(outside.length) : inside.length; }
    bool empty() const { return size() == 0; }
    Char* data() { return is_outside() ? static_cast<Char*>(outside.text) : inside.text; }
    const Char* c_str() const { return const_cast<TextBase*>(this)->data(); }
    Char* begin() { return data(); }
    Char* end() { return data() + size(); }
    const Char* begin() const { return c_str(); }
    const Char* end() const { return c_str() + size(); }
    Char& operator[](u32 i) { return data()[i]; }
    const Char& operator[](u32 i) const { return c_str()[i]; }

    void clear() { set_size(0); }
    void reserve(u32 length);
    void replace(u32 position, u32 count, const Char* first, const Char* past_last);
    void push_back(Char c) { replace(size(), 0, &c, &c + 1); }

private:
    struct Inside {
        u8 length;
        Char text[kInside + 1];
    };
    struct Outside {
        be_u32 capacity;  // with the top bit set, which tells the two forms apart
        be_u32 length;
        Ptr<Char> text;
    };
    union {
        Inside inside;
        Outside outside;
    };

    bool is_outside() const { return inside.length & 0x80; }
    u32 capacity() const { return is_outside() ? outside.capacity & 0x7FFFFFFF : kInside; }
    void set_size(u32 length);
};

template<class T> constexpr bool kIsText = std::is_convertible_v<const T&, std::string_view>;

struct GameString : TextBase<char> {
    static constexpr u32 kNotFound = 0xFFFFFFFF;

    using TextBase::TextBase;
    GameString() = default;
    template<class T>
    requires kIsText<T> GameString(const T& text) { *this += text; }
    template<class... A> void construct(A&&... arguments) { ::new (this) GameString(std::forward<A>(arguments)...); }

    operator std::string_view() const { return {c_str(), size()}; }
    template<class T>
    requires kIsText<T>
    bool operator==(const T& other) const {
        std::string_view text = other;
        return std::string_view(*this) == text;
    }

    GameString& operator+=(std::string_view text) {
        replace(size(), 0, text.data(), text.data() + text.size());
        return *this;
    }
    GameString& operator+=(char c) {
        push_back(c);
        return *this;
    }
    friend GameString operator+(GameString left, std::string_view right) {
        left += right;
        return left;
    }

    u32 find(std::string_view text, u32 from = 0) const { return u32(std::string_view(*this).find(text, from)); }
    u32 find_first_not_of(std::string_view set, u32 from = 0) const {
        return u32(std::string_view(*this).find_first_not_of(set, from));
    }
    u32 find_last_not_of(std::string_view set, u32 from = kNotFound) const {
        return u32(std::string_view(*this).find_last_not_of(set, from));
    }
    GameString substr(u32 from, u32 count = kNotFound) const;
};
static_assert(sizeof(GameString) == 12);

struct WideString : TextBase<be_u16> {
    using TextBase::TextBase;
    void construct() { ::new (this) WideString; }
};
static_assert(sizeof(WideString) == 12);

WideString to_wstring(const GameString& text);  // from UTF-8; empty when it is none

// Reads a text byte by byte.
struct TextStream {
    const char* next;
    bool failed = false;

    explicit TextStream(const char* text) : next(text) {}
    s32 peek() const { return *next ? u8(*next) : -1; }  // -1 at the end
    s32 get() {                                          // there the stream has failed, too
        s32 c = peek();
        if (c < 0) failed = true;
        else ++next;
        return c;
    }
};
