/*
 * Types out text in a large font and draws the letters placed so far. set_text() converts the
 * string and resets the pen; on each draw, reveal() spends the typing speed on new letters and
 * stores each one's glyph index and place. draw() then turns the indices back into places in the
 * font's picture. A speed of zero or less marks the typing as done, whether the text has ended or
 * the box is full.
 */
#include "guest/display/wide_text_object.h"

#include "guest/data/text_table.h"
#include "guest/display/glyph_rows.h"

#include <algorithm>

constexpr Constant<f32> kZero{0x8039CEA8};
constexpr Constant<f32> kLetterTime{0x8039CEB8};
constexpr Constant<f32> kDefaultSpeed{0x8039CECC};
constexpr Constant<f32> kTexel{0x8039CEB4};      // in units of the drawable
constexpr Constant<f32> kNarrowTop{0x8039CED0};  // the narrow letters lie below the full-width ones

constexpr s32 kLineHeight = 32;

namespace {

// The font's picture has its letters twice: as wide as the letters of some languages must be, and narrow.
struct FontLayout {
    s32 width;
    u32 columns;
    u32 unknown;  // the glyph of letters that the font doesn't have
};
constexpr FontLayout kFullWidth{24, 42, 41}, kNarrow{16, 64, 29};

bool is_full_width() { return text_language == 0; }
const FontLayout& font() { return is_full_width() ? kFullWidth : kNarrow; }

// The full-width twins of single-byte letters. A record without a code ends the table.
struct FullWidthRange {
    be_u16 code;  // of the first letter's twin
    u8 first, last;
};
constexpr Table<FullWidthRange> kFullWidthRanges{0x80231270};
constexpr u16 kFullWidthQuestionMark = 0xFF1F;

// Codes from 256 up pass unchanged, and so does the backslash. A range that gives 'A' the code
// 0xFF21 turns 'C' into 0xFF21 + 2 = 0xFF23. A single-byte letter outside all ranges becomes a
// question mark.
u16 full_width(u16 letter) {
    if (letter >= 256 || letter == '\\') return letter;
    for (const FullWidthRange* range = kFullWidthRanges.begin(); range->code; ++range) {
        if (range->first <= letter && letter <= range->last) return u16(range->code + letter - range->first);
    }
    return kFullWidthQuestionMark;
}

u32 glyph_index(u16 letter) {
    if (is_full_width()) letter = full_width(letter);
    for (u32 row : times(wide_glyph_rows->size())) {
        const WideString& letters = wide_glyph_rows.get()[row];
        auto found = std::find(letters.begin(), letters.end(), letter);
        // One number holds row and column: row 2, place 5 in the full-width font is 2 * 42 + 5 =
        // 89. A row must not have more letters than the font has columns, or the index would run
        // into the next row.
        if (found != letters.end()) return row * font().columns + u32(found - letters.begin());
    }
    return font().unknown;
}

// A line ends with a line break, or where "\n" is written out. -> the characters this takes; 0: the line goes on
u32 line_break(const be_u16* text) {
    if (text[0] == '\n') return 1;
    // The second character is read only after a backslash, so the test doesn't go past the ending
    // zero.
    return text[0] == '\\' && text[1] == 'n' ? 2 : 0;
}

}  // namespace

GUEST_FUNCTION(800A9EC0, WideTextObject::construct)
void WideTextObject::construct(const GameString& text_, const Vec2i& box_, DrawTarget* target_, f32 speed_) {
    DrawObject::construct();
    vtable = kTable;
    // Fixed at construction, while glyph_index() and draw() ask for the language again, so the
    // language must not change while the text exists.
    cell = {font().width, kLineHeight};
    // The pen counts in the font's texels, so the box is kept in them too: 512 becomes 1024.
    box = {2 * box_.x, 2 * box_.y};
    target = target_ ? target_ : &current_draw_buffer_large;
    palette = nullptr;
    linear_filter = 0;
    set_text(text_, speed_);
}

GUEST_FUNCTION(80086670, WideTextObject::destroy)
void* WideTextObject::destroy(s32 flag) {
    glyphs.destroy(-1);
    text.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800AA0A0, WideTextObject::set_text)
void WideTextObject::set_text(const GameString& text_, f32 speed_) {
    glyphs.clear();
    text = to_wstring(text_);
    // Points into the text's own memory, so the string must not change without this pointer being
    // set anew.
    next = text.c_str();
    // Zero would mean done, so asking for it gives the default speed instead.
    speed = speed_ == kZero ? kDefaultSpeed : speed_;
    // With nothing to wait for, any positive speed places the first letter on the next reveal().
    wait = kZero;
    pen = {0, 0};
}

GUEST_FUNCTION(800AA280, WideTextObject::set_linear_filter)

GUEST_FUNCTION(800AA290, WideTextObject::is_done)
u8 WideTextObject::is_done() { return speed <= kZero; }

GUEST_FUNCTION(800AA2B0, WideTextObject::get_scale)
Vec2 WideTextObject::get_scale() { return scale * kTexel; }

GUEST_FUNCTION(800AA6B0, WideTextObject::measure)
Vec2i WideTextObject::measure() {
    s32 width = 0, widest = 0, height = 0;
    for (const be_u16* letter = text.c_str(); *letter;) {
        if (u32 length = line_break(letter)) {
            letter += length;
            height += cell.y;
            width = 0;
        } else {
            ++letter;
            width += cell.x;
            widest = std::max(widest, width);
        }
    }
    return {widest, width > 0 ? height + cell.y : height};
}

GUEST_FUNCTION(800AA300, WideTextObject::draw)
void WideTextObject::draw() {
    s32 key_ = get_key();
    // Comes before the drawing, so letters placed now are seen in this frame.
    reveal();
    // Called through the table, so a derived class may give another scale.
    Vec2 origin = get_position(), scale_ = call<vt::get_scale>();
    DrawCommand command{
        .flags = linear_filter ? kLinearFilter : 0u,
        .texture = kWideFontSlot,
        .position = origin,
        .size = Vec2(cell),
        .source = {kZero, kZero},
        .pivot = {kZero, kZero},
        .scale = scale_,
        .rotation = kZero,
        .colour = get_colour(),
        .palette = palette,
    };
    f32 top = is_full_width() ? 0 : kNarrowTop;
    for (PlacedGlyph& glyph : glyphs) {
        // Undoes glyph_index(): 89 in the full-width font is column 5, row 2.
        u32 column = glyph.index % font().columns, row = glyph.index / font().columns;
        command.source = {f32(column) * command.size.x, f32(row) * command.size.y + top};
        // Places are scaled before the origin is added, so the text grows from its left-top
        // corner.
        command.position = Vec2{f32(glyph.place.x) * scale_.x, f32(glyph.place.y) * scale_.y} + origin;
        (*target)->push_command(command, key_);
    }
}

// A line break also ends the typing of this frame.
GUEST_FUNCTION(800AA7C0, WideTextObject::reveal)
void WideTextObject::reveal() {
    if (is_done()) return;
    // What is left over carries to the next frame. At two and a half letter times a frame, the
    // first three frames place 3, 3 and 2 letters.
    wait -= speed;
    while (!is_done() && wait <= kZero) {
        wait += kLetterTime;
        if (u32 length = line_break(next)) {
            next = next + length;
            // Time still owed remains in wait, so the pause of a line break is partly made up
            // afterwards.
            return start_line();
        }
        if (*next == 0) {
            speed = kZero;
        } else {
            place_glyph(*next);
            next = next + 1;
        }
        irq_check();
    }
}

void WideTextObject::place_glyph(u16 letter) {
    glyphs.push_back({glyph_index(letter), pen});
    pen.x += cell.x;
    // Wraps as soon as the next cell would touch the edge: narrow letters in a box of 1024 go 63
    // to a line, since 1008 + 16 reaches it. A line break straight after such a wrap leaves an
    // empty line.
    if (pen.x + cell.x >= box.x) start_line();
}

void WideTextObject::start_line() {
    pen = {0, pen.y + cell.y};
    // Any remaining text is dropped. With a height of 1024, lines start at 0 to 960, and reaching
    // 992 ends the typing after 31 lines.
    if (pen.y + cell.y >= box.y) speed = kZero;  // the box is full
}
