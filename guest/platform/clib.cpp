/*
 * Formats printf-style text and reads decimal numbers without trusting a format to match its
 * arguments. format_text walks the format; take_conversion cuts out one conversion, drawing '*'
 * values from the same argument list, and print builds a host format from the parsed pieces and
 * the argument's own kind. text_into then cuts the result to the target's size. Nothing is kept
 * between calls.
 */
#include "guest/platform/clib.h"

#include "runtime/core/convert.h"
#include "runtime/core/log.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstring>

namespace {

constexpr s32 kWidest = 500;  // more than any real format asks for; keeps a conversion within its buffer

struct Conversion {
    std::string flags;
    s32 width = 0, precision = -1;
    u32 halves = 0;  // how often the argument's size is halved
    char letter = 0;
};

using Arguments = std::initializer_list<FormatArgument>;

// Digits stop at 500: "99999" goes 9, 99, 500 and stays there, so the s32 can't overflow. No
// digits give 0, which makes "%.f" a precision of 0 as in C; a '*' without an argument left gives
// 0 too.
s32 take_number(const char*& format, const FormatArgument*& next, Arguments arguments) {
    if (*format == '*') {
        ++format;
        return next != arguments.end() ? s32(std::clamp<s64>((next++)->integer, -kWidest, kWidest)) : 0;
    }
    s32 number = 0;
    while (*format >= '0' && *format <= '9') number = std::min(number * 10 + (*format++ - '0'), kWidest);
    return number;
}

Conversion take_conversion(const char*& format, const FormatArgument*& next, Arguments arguments) {
    Conversion c;
    for (; *format && std::strchr("-+ #0", *format); ++format)
        if (c.flags.find(*format) == std::string::npos) c.flags += *format;
    c.width = take_number(format, next, arguments);
    if (*format == '.') c.precision = take_number(++format, next, arguments);
    // "%hd" counts 1 and "%hhd" 2. The other size letters are just passed over, as the argument
    // knows itself whether it is a long one.
    for (; *format && std::strchr("hlLjzt", *format); ++format) c.halves += *format == 'h';
    c.letter = *format;
    // The closing null isn't stepped over, or the caller's search would go on behind the format's
    // end.
    if (c.letter) ++format;
    return c;
}

template<class T> std::string print(const Conversion& c, const char* size, char letter, T value) {
    // The longest case is a %f: a sign, 309 digits, the point and 500 more digits make 811
    // characters, and 1016 fit.
    char text[2 * kWidest + 16];
    std::string format = "%" + c.flags + "*.*" + size + letter;
    return {text, std::size_t(std::snprintf(text, sizeof text, format.c_str(), c.width, c.precision, value))};
}

std::string print_text(const Conversion& c, std::string_view text) {
    if (c.precision >= 0) text = text.substr(0, u32(c.precision));
    std::size_t width = std::size_t(std::abs(c.width));
    std::string padding(width > text.size() ? width - text.size() : 0, ' ');
    bool left = c.width < 0 || c.flags.find('-') != std::string::npos;
    return left ? std::string(text) + padding : padding + std::string(text);
}

// The argument's kind decides before the letter does: a text prints as text under any letter, and
// %s prints a real as %g and an integer as %d.
std::string print(const Conversion& c, const FormatArgument& argument) {
    if (argument.kind == FormatArgument::kText) return print_text(c, argument.text);
    bool real = argument.kind == FormatArgument::kReal;
    if (std::strchr("fFeEgGaA", c.letter) || (c.letter == 's' && real))
        return print(c, "", c.letter == 's' ? 'g' : c.letter, real ? argument.real : f64(argument.integer));

    s64 integer = real ? to_s32(argument.real) : argument.integer;
    if (c.letter == 'c') return print_text(c, std::string(1, char(integer)));
    bool is_signed = std::strchr("dis", c.letter);
    // Shifting up and down again drops the bits above the argument's size: 0x1FF under %hhd
    // becomes -1, and a 32-bit -1 under %x prints ffffffff instead of sixteen digits.
    if (argument.kind != FormatArgument::kLongInteger) {
        u32 unused = c.halves == 0 ? 32 : c.halves == 1 ? 48 : 56;
        integer = is_signed ? s64(u64(integer) << unused) >> unused : s64(u64(integer) << unused >> unused);
    }
    return print(c, "ll", c.letter == 's' ? 'd' : c.letter == 'p' ? 'x' : c.letter, integer);
}

const char* skip_spaces(const char* text) {
    while (*text == ' ' || (*text >= '\t' && *text <= '\r')) ++text;
    return text;
}

}  // namespace

// A conversion with an unknown letter, or with no argument left, stays in the result as it was
// written.
std::string format_text(const char* format, Arguments arguments) {
    std::string result;
    const FormatArgument* next = arguments.begin();
    while (const char* percent = std::strchr(format, '%')) {
        result.append(format, percent);
        format = percent + 1;
        Conversion c = take_conversion(format, next, arguments);
        if (c.letter == '%') result += '%';
        else if (c.letter && std::strchr("diouxXcspfFeEgGaA", c.letter) && next != arguments.end())
            result += print(c, *next++);
        else result.append(percent, format);
    }
    return result + format;
}

// One byte is kept for the null: size 4 and "abcdef" give "abc" and 3. Size 0 writes nothing at
// all.
u32 text_into(char* target, u32 size, std::string_view text) {
    if (size == 0) return 0;
    u32 length = u32(text.copy(target, size - 1));
    target[length] = 0;
    return length;
}

s32 game_atoi(const char* text) {
    text = skip_spaces(text);
    bool negative = *text == '-';
    if (*text == '-' || *text == '+') ++text;
    s64 number = 0;
    // Stops one above the largest s32, so that -2147483648 can still be reached; the clamp below
    // brings the positive case down to 2147483647.
    for (; *text >= '0' && *text <= '9'; ++text) number = std::min<s64>(number * 10 + (*text - '0'), 0x80000000);
    return s32(std::clamp<s64>(negative ? -number : number, -0x80000000ll, 0x7FFFFFFF));
}

f64 game_strtod(const char* text) {
    text = skip_spaces(text);
    bool negative = *text == '-';
    if (*text == '-' || *text == '+') ++text;
    // from_chars would also read "inf" and "nan", and it takes no '+', so the sign and the first
    // character are dealt with here.
    if (*text != '.' && (*text < '0' || *text > '9')) return 0;
    f64 number = 0;
    std::from_chars(text, text + std::strlen(text), number);
    return negative ? -number : number;
}

void length_error() { fail(kAbort, "[game] a text or a list grows beyond all memory"); }
