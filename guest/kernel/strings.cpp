/*
 * Edits and releases the storage of the game's texts, decodes UTF-8, and ties these operations to
 * guest addresses. Appending and building a text come down to replace, which gets room from
 * reserve, shifts the tail and lets set_size write the length and the closing zero. reserve is
 * what moves a short text out of the object into a heap block, and destroy gives that block back.
 */
#include "guest/kernel/strings.h"

#include "guest/platform/clib.h"

#include <algorithm>
#include <cstring>

namespace {

// Takes the first character off a text; -1 when it isn't UTF-8.
s32 take_utf8(std::string_view& text) {
    u8 first = u8(text[0]);
    // The first byte tells how many follow. E2 82 AC has two more: E2 keeps its low four bits, 2,
    // then six bits from each later byte make 0x82 and 0x20AC.
    u32 more = first < 0x80 ? 0 : first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if ((first >= 0x80 && first < 0xC2) || first > 0xF4 || text.size() <= more) return -1;
    s32 character = more ? first & (0x3F >> more) : first;
    for (char c : text.substr(1, more)) {
        if ((c & 0xC0) != 0x80) return -1;
        character = character << 6 | (c & 0x3F);
    }
    constexpr s32 kSmallest[] = {0, 0x80, 0x800, 0x10000};
    // Refuses characters spelt with more bytes than they need (E0 80 80 would be 0, but three
    // bytes start at 0x800) and D800 to DFFF, the halves of UTF-16 pairs.
    if (character < kSmallest[more] || character > 0x10FFFF || (character & ~0x7FF) == 0xD800) return -1;
    text.remove_prefix(1 + more);
    return character;
}

}  // namespace

template<class Char> void* TextBase<Char>::destroy(s32 flag) {
    if (is_outside()) game_delete(outside.text);
    // Zeros are a short empty text, so a second destroy finds no block to free.
    outside = {};
    if (flag > 0) game_delete(this);
    return this;
}

template<class Char> void TextBase<Char>::set_size(u32 length) {
    if (is_outside()) outside.length = length;
    else inside.length = u8(length);
    data()[length] = 0;
}

template<class Char> void TextBase<Char>::reserve(u32 length) {
    if (length <= capacity()) return;
    if (length > 0x7FFFFFFF / sizeof(Char) - 1) length_error();
    // Doubling keeps repeated appends cheap: the eleventh char takes a text from the 10 inside to
    // room for 20, in a block of 21 with the zero. The size is read before destroy wipes it.
    u32 room = std::max(length, 2 * capacity()), old = size();
    auto* text = static_cast<Char*>(game_new((room + 1) * u32(sizeof(Char))));
    std::copy_n(c_str(), old + 1, text);
    destroy(-1);
    outside = {room | 0x80000000, old, text};
}

// Positions and counts beyond the text mean its end.
template<class Char> void TextBase<Char>::replace(u32 position, u32 count, const Char* first, const Char* past_last) {
    // Growing or shifting would free or overwrite the source, so it is copied first. The copy lies
    // outside this text, so the second call goes straight on.
    if (first >= c_str() && first <= end() && first != past_last) {
        TextBase copy(first, u32(past_last - first));  // a part of this very text
        return replace(position, count, copy.begin(), copy.end());
    }
    u32 old = size(), added = u32(past_last - first);
    position = std::min(position, old);
    count = std::min(count, old - position);
    reserve(old - count + added);
    Char* place = data() + position;
    // The tail moves before the new characters go in: replace(2, 1) with XY on abcdef shifts def
    // from 3 to 4 and gives abXYdef.
    std::memmove(place + added, place + count, (old - position - count) * sizeof(Char));
    std::copy(first, past_last, place);
    set_size(old - count + added);
}

template struct TextBase<char>;
template struct TextBase<be_u16>;

GameString GameString::substr(u32 from, u32 count) const {
    if (from > size()) length_error();
    return std::string_view(*this).substr(from, count);
}

GUEST_FUNCTION(800BD050, to_wstring)
GUEST_FUNCTION(800BD160, to_wstring)
WideString to_wstring(const GameString& text) {
    WideString wide;
    for (std::string_view rest = text; !rest.empty();) {
        s32 character = take_utf8(rest);
        if (character < 0) return {};
        if (character > 0xFFFF) {
            // Above 0xFFFF a character becomes a pair: 0x1F600 gives 0xD7C0 + 0x7D = 0xD83D, then
            // 0xDC00 | 0x200 = 0xDE00.
            wide.push_back(u16(0xD7C0 + (character >> 10)));
            character = 0xDC00 | (character & 0x3FF);
        }
        wide.push_back(u16(character));
    }
    return wide;
}

GUEST_FUNCTION(80007B90, GameString::destroy)
GUEST_FUNCTION(80007C00, GameString::reserve)
GUEST_FUNCTION(80007DC0, GameString::replace)
GUEST_FUNCTION(80074180, GameString::c_str)
GUEST_FUNCTION(8007CFE0, GameString::size)
GUEST_FUNCTION(800710C0, GameString::substr)
GUEST_FUNCTION(800B4530, GameString::clear)
GUEST_FUNCTION(800B4570, GameString::empty)
GUEST_FUNCTION(800B45E0, GameString::push_back)
GUEST_FUNCTION(80010880, WideString::construct)
GUEST_FUNCTION(80012590, WideString::destroy)
GUEST_FUNCTION(80012600, WideString::replace)

// The same operations in the forms that the game's code has of them.

static u32 string_equals(const GameString& text, const char* other) { return text == other; }
static u32 string_find_cstr(const GameString& text, const char* other, u32 from) { return text.find(other, from); }
static u32 find_first_not_of(const GameString& text, const char* set, u32 from, u32 count) {
    return text.find_first_not_of({set, count}, from);
}
static u32 find_last_not_of(const GameString& text, const char* set, u32 from, u32 count) {
    return text.find_last_not_of({set, count}, from);
}
static GameString string_concat_cstr(const GameString& left, const char* right) { return left + right; }
static GameString string_copy_construct(const GameString& text) { return text; }
static GameString string_assign_cstr(const char* text) { return text; }
static GameString& string_assign(GameString& text, const GameString& other) { return text = other; }
// The new text is complete before the old one is released, so other may point into text.
static GameString& string_set_cstr(GameString& text, const char* other) { return text = other; }
static void string_set_char(GameString& text, char c) { text = std::string_view(&c, 1); }

GUEST_FUNCTION(8007D050, string_equals)
GUEST_FUNCTION(800B3000, string_find_cstr)
GUEST_FUNCTION(800BD270, find_first_not_of)
GUEST_FUNCTION(800BD310, find_last_not_of)
GUEST_FUNCTION(8007F410, string_concat_cstr)
GUEST_FUNCTION(800835D0, string_copy_construct)
GUEST_FUNCTION(8009C810, string_assign_cstr)
GUEST_FUNCTION(8007D230, string_assign)
GUEST_FUNCTION(800B44A0, string_set_cstr)
GUEST_FUNCTION(800B45A0, string_set_char)
