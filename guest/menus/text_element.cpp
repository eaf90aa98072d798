/*
 * Places a message by its measured size: centre_text works out its scale and position, and
 * TextElement keeps the text, with a backdrop if wanted, among its children. make_backdrop covers
 * 640 by 480 and also serves the question block.
 */
#include "guest/menus/text_element.h"

#include "guest/display/rect_object.h"

constexpr Constant<f32> kScale{0x8039CD98}, kTypingSpeed{0x8039CD9C}, kUnit{0x8039CDA0}, kMostWidth{0x8039CDA4};
constexpr Constant<f32> kHalf{0x8039CDA8}, kMiddleX{0x8039CDAC}, kMiddleY{0x8039CDB0};
constexpr Rgba kDimmed = 0x000000C0;

void centre_text(WideTextObject* text, f32 middle_y) {
    Vec2i extent = text->measure();
    f32 narrowing = kUnit, width = f32(extent.x) * kUnit, height = f32(extent.y) * kUnit;
    // A text twice as wide as kMostWidth gets a narrowing of one half; the width used for centring
    // shrinks with it, while the height stays.
    if (width >= kMostWidth) {
        narrowing = kMostWidth / width;
        width *= narrowing;
    }
    text->set_position(Vec2{kMiddleX - width * kHalf, middle_y - height * kHalf});
    text->set_scale(Vec2{kScale * narrowing, kScale});
}

DrawObject* make_backdrop(s32 key) {
    auto* backdrop = create<RectObject>(Vec2i{0, 0}, Vec2i{640, 480}, kDimmed, &current_draw_buffer_small);
    backdrop->set_key(key);
    return backdrop;
}

GUEST_FUNCTION(8008C290, TextElement::construct)
void TextElement::construct(const GameString& text_, s32 key, u32 backdrop) {
    FrameworkObject::construct();
    vtable = kTable;
    text = create<WideTextObject>(text_.c_str(), Vec2i{640, 256}, &current_draw_buffer_small, kTypingSpeed);
    text->set_key(key);
    centre_text(text, kMiddleY);
    children.append(text);
    if (backdrop) children.append(make_backdrop(key));
}

GUEST_FUNCTION(8008C600, TextElement::shown_text)
GUEST_FUNCTION(8008C610, TaskNode::nothing)
