/*
 * Draws single-byte text letter by letter from a shared font picture. The font picks the cell size
 * and the table of letter rows; draw_glyphs() walks the characters, and find_glyph() turns each
 * one into a place in the picture. The string drawn is an argument, so a derived class can draw
 * something other than the stored text.
 */
#include "guest/display/text_object.h"

#include "guest/platform/clib.h"
#include "runtime/core/loops.h"

#include <algorithm>
#include <cstring>

constexpr Table<Ptr<const char>> kSmallRows{0x80246258}, kLargeRows{0x802462B0};
constexpr Constant<f32> kZero{0x8039CEA8};
constexpr Constant<f32> kSmallSize{0x8039CEBC}, kLargeSize{0x8039CEAC};
constexpr Text kSpacesFormat{0x803991C0}, kZerosFormat{0x803991B8};  // they make the number's format

constexpr u32 kFontSlot = 17;
constexpr u32 kLargeTop = 24;  // the large letters lie below the small ones

GUEST_FUNCTION(800A8C90, TextObject::construct)
void TextObject::construct(const char* text_, u8 font_, DrawTarget* target_) {
    DrawObject::construct();
    vtable = kTable;
    set_text(text_);
    font = font_;
    target = draw_target(target_);
    // Chosen once, here. cell() and find_glyph() look at the font again later, so a changed font
    // needs its rows changed too.
    glyph_rows = (font == kSmallFont ? kSmallRows : kLargeRows).begin();
}

GUEST_FUNCTION(800AAF60, TextObject::destroy)
void* TextObject::destroy(s32 flag) {
    // The string has its own memory and must be released before the base is destroyed.
    text.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800A8E10, TextObject::set_text)
void TextObject::set_text(const char* text_) { text.replace(0, text.size(), text_, text_ + std::strlen(text_)); }

GUEST_FUNCTION(800A8EA0, TextObject::set_number)
void TextObject::set_number(s32 value, u32 width, u32 style) {
    char format[16], number[264];
    // Two passes: the first writes a format out of width and style, the second applies it to the
    // value. Width must be small enough for the digits and the ending zero to fit in number.
    game_sprintf(format, style == 0 ? kSpacesFormat : kZerosFormat, width, style);
    game_sprintf(number, format, value);
    set_text(number);
}

GUEST_FUNCTION(800A8F60, TextObject::layout)
Vec2 TextObject::layout() {
    // Counting starts at one line, so an empty text is 0 wide and one cell high. "AB\nC" in the
    // large font gives 32 by 32.
    u32 lines = 1, length = 0, longest = 0;
    for (char c : text) {
        if (c == '\n') ++lines, length = 0;
        else longest = std::max(longest, ++length);
    }
    return {f32(cell() * longest), f32(cell() * lines)};
}

GUEST_FUNCTION(800A8D60, TextObject::draw)
void TextObject::draw() {
    if (!is_hidden()) draw_glyphs(text.c_str(), get_position(), get_colour());
}

GUEST_FUNCTION(800A90B0, TextObject::draw_glyphs)
void TextObject::draw_glyphs(const char* characters, const Vec2& origin, const Rgba& colour_) {
    f32 size = font == kSmallFont ? kSmallSize : kLargeSize;
    // The rotation is fixed, so turning the drawable has no effect on its text.
    DrawCommand command{
        .flags = 0,
        .texture = kFontSlot,
        .position = origin,
        .size = {size, size},
        .source = {kZero, kZero},
        .pivot = {kZero, kZero},
        .scale = get_scale(),
        .rotation = kZero,
        .colour = colour_,
        .palette = nullptr,
    };
    s32 key_ = get_key();
    for (char c : each(characters, u32(std::strlen(characters)))) {
        if (c == '\n') {
            // Returns to the left edge of the origin and goes down by one scaled cell.
            command.position = {origin.x, command.position.y + size * command.scale.y};
            continue;
        }
        // A letter the font lacks draws nothing but still takes up its cell, so the letters after
        // it keep their places.
        if (auto glyph = find_glyph(c)) {
            command.source = *glyph;
            (*target)->push_command(command, key_);
        }
        command.position.x += size * command.scale.x;
    }
}

std::optional<Vec2> TextObject::find_glyph(char letter) {
    u32 y = font == kSmallFont ? 0 : kLargeTop;
    for (const Ptr<const char>* row = glyph_rows; *row; ++row, y += cell()) {
        // The column is the letter's place in its row. In the large font, the third letter of the
        // second row is at x = 2 * 16 = 32, y = 24 + 16 = 40.
        if (const char* found = std::strchr(*row, letter)) return Vec2{f32(cell() * u32(found - *row)), f32(y)};
    }
    return {};
}
