#include "guest/data/tokeniser.h"

#include "guest/data/loaded_file.h"

#include <cstring>

constexpr Text kAssignment{0x803992D8}, kList{0x803992DC}, kQuotedStart{0x803992E0};
constexpr Table<be_u32> kTrailCounts{0x80231500};  // by the first byte's high half

namespace {

u32 char_trail_count(u32 c) { return kTrailCounts[c >> 4 & 15]; }
u32 is_sjis_lead_byte(u32 c) { return (c >= 0x81 && c <= 0x9F) || (c >= 0xE0 && c <= 0xEF); }

u32 character_length(char first, u32 text_mode) {
    return 1 + (text_mode == kShiftJis ? is_sjis_lead_byte(u8(first)) : char_trail_count(u8(first)));
}

// A line's text, read a character at a time.
struct LineReader {
    const char* next;
    u32 text_mode;

    void skip() {
        for (u32 bytes = character_length(*next, text_mode); bytes && *next; --bytes) ++next;
    }
    std::string_view read_until(std::string_view ends) {
        const char* start = next;
        while (*next && ends.find(*next) == ends.npos) skip();
        return {start, std::size_t(next - start)};
    }
};

void string_vector_push_back(StringVector* vector, const GameString& text) { vector->push_back(text); }
GameString* string_vector_at(StringVector* vector, u32 i) { return &(*vector)[i]; }

}  // namespace

GUEST_FUNCTION(800B3B30, char_trail_count)
GUEST_FUNCTION(800B3B50, is_sjis_lead_byte)
GUEST_FUNCTION(8007D150, StringVector::construct)
GUEST_FUNCTION(800B3B80, string_vector_push_back)
GUEST_FUNCTION(8007D210, string_vector_at)
GUEST_FUNCTION(8007D220, StringVector::size)

GUEST_FUNCTION(800B3100, load_text_lines)
StringVector load_text_lines(const char* path, u32 text_mode) {
    LoadedFile file(path);
    return string_list_build(reinterpret_cast<const char*>(file.data()), file.size(), text_mode);
}

// Lines end with two bytes, a carriage return and whatever follows it. A zero byte hides the rest of its line.
GUEST_FUNCTION(800B31C0, string_list_build)
StringVector string_list_build(const char* text, u32 length, u32 text_mode) {
    StringVector lines;
    u32 start = 0, position = 0;
    auto take = [&](u32 end) { lines.push_back({text + start, u32(strnlen(text + start, end - start))}); };
    while (position < length) {
        if (text[position] == '\r') {
            take(position);
            start = position += 2;
        } else {
            position += character_length(text[position], text_mode);
        }
    }
    if (start < length) take(length);
    return lines;
}

GUEST_FUNCTION(800B3FD0, tokenize_line)
StringVector tokenize_line(const GameString& line, u32 list_tokens, u32 text_mode) {
    StringVector tokens;
    LineReader reader{line.c_str(), text_mode};
    while (char c = *reader.next) {
        if (c == ';') break;
        if (c == '"' || c == '\'') {
            reader.skip();
            GameString token = GameString(kQuotedStart) + reader.read_until({&c, 1});
            bool closed = *reader.next;
            if (closed || !token.empty()) tokens.push_back(token);
            if (closed) reader.skip();
        } else if (std::strchr(" \t=,", c)) {
            if (c == '=') tokens.push_back(kAssignment);
            if (c == ',' && list_tokens) tokens.push_back(kList);
            reader.skip();
        } else {
            tokens.push_back(reader.read_until(" \t=,;"));
        }
    }
    return tokens;
}
