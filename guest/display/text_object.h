#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/strings.h"

#include <optional>

// The fonts of single-byte texts, by the size of their cells.
enum Font : u8 { kSmallFont = 0, kLargeFont = 1 };

// A drawable text in one of the two fonts. Its position is its left-top; a line break starts a new line below it.
//     auto* score = create<TextObject>("SCORE", kSmallFont, &current_draw_buffer_small);
//     score->set_position(kMiddle - score->layout().x / 2, kTop);
struct TextObject : DrawObject {
    static constexpr Address kTable = 0x802463B8, kType = 0x80399018;

    GameString text;
    u8 font;
    Ptr<const Ptr<const char>> glyph_rows;  // which letters the font has, row by row; null ends them
    Ptr<DrawTarget> target;

    void construct(const char* text, u8 font, DrawTarget* target = nullptr);
    void* destroy(s32 flag);

    void set_text(const char* text);
    void set_number(s32 value, u32 width, u32 style);  // right-aligned; style 0 fills up with spaces, others with zeros
    Vec2 layout();                                     // the extent, unscaled

    void draw();  // its update
    void draw_glyphs(const char* characters, const Vec2& origin, const Rgba& colour);

private:
    u32 cell() const { return font == kSmallFont ? 8 : 16; }
    std::optional<Vec2> find_glyph(char letter);  // its left-top in the fonts' picture
};
static_assert(sizeof(TextObject) == 72 && offsetof(TextObject, target) == 68);
