#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"

// A drawable text in the wide font, for any language. It types itself into a box: lines wrap at the box's width, and
// what doesn't fit its height is left out. Lines also end at a line break, written as one character or as "\n".
//     auto* message = create<WideTextObject>(text_get(31), Vec2i{640, 256}, &current_draw_buffer_small, kTypingSpeed);
//
// The box is given in pixels; all else is counted in the font's texels, of which an unscaled text has two to a pixel.
// It is drawn even when it is hidden.
struct WideTextObject : DrawObject {
    static constexpr Address kTable = 0x802462D8, kType = 0x80398B18;

    struct PlacedGlyph {
        be_u32 index;  // of the font's cell
        Vec2i place;
    };

    WideString text;
    be_u32 unused[2];
    Vec2i cell;
    Vec2i box;
    Vec2i pen;
    be_f32 speed;            // letters a frame; none once typing has ended
    be_f32 wait;             // for the next letter
    Ptr<const be_u16> next;  // letter to type
    GuestVector<PlacedGlyph> glyphs;
    Ptr<DrawTarget> target;
    Ptr<const be_u16> palette;
    u8 linear_filter;

    // A null target means &current_draw_buffer_large, and a speed of 0 the default speed.
    void construct(const GameString& text, const Vec2i& box, DrawTarget* target, f32 speed);
    void* destroy(s32 flag);

    void set_text(const GameString& text, f32 speed);  // typing starts anew
    void set_linear_filter(u8 on) { linear_filter = on; }
    u8 is_done();     // all is typed
    Vec2i measure();  // the extent of the whole text, unwrapped
    Vec2 get_scale();

    void draw();    // its update
    void reveal();  // types a frame's letters

private:
    void place_glyph(u16 letter);
    void start_line();
};
static_assert(sizeof(WideTextObject) == 128 && offsetof(WideTextObject, linear_filter) == 124);
