#pragma once

#include "runtime/core/memory.h"

#include <initializer_list>
#include <string>
#include <string_view>

// The C library, where the host's own functions don't serve: formats and numbers come from the game's files.

// An argument of a format: a number, promoted as C does it, or a text.
struct FormatArgument {
    enum Kind { kInteger, kLongInteger, kReal, kText } kind;
    s64 integer = 0;
    f64 real = 0;
    std::string_view text;

    template<class T> FormatArgument(const T& value) {
        if constexpr (std::is_convertible_v<const T&, const char*>) {
            const char* characters = value;
            kind = kText, text = characters ? characters : "(null)";
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            kind = kText, text = value;
        } else if constexpr (std::is_convertible_v<const T&, const void*>) {
            kind = kInteger, integer = address_of(value);
        } else if constexpr (std::is_floating_point_v<decltype(+value)>) {
            kind = kReal, real = +value;
        } else {
            kind = sizeof(+value) > 4 ? kLongInteger : kInteger, integer = s64(+value);
        }
    }
};

// A conversion without an argument, or with one of another kind, prints what sense it can make of it.
std::string format_text(const char* format, std::initializer_list<FormatArgument> arguments);

// sprintf that stops at the target's end. -> the number of characters written
u32 text_into(char* target, u32 size, std::string_view text);
template<class... A> u32 game_sprintf(char* target, u32 size, const char* format, const A&... arguments) {
    return text_into(target, size, format_text(format, {arguments...}));
}
template<u32 size, class... A> u32 game_sprintf(char (&target)[size], const char* format, const A&... arguments) {
    return text_into(target, size, format_text(format, {arguments...}));
}

// The decimal number that a text begins with, after spaces; 0 when there is none.
s32 game_atoi(const char* text);
f64 game_strtod(const char* text);

// A text or a vector that can't get that long.
[[noreturn]] void length_error();
