#include "guest/menus/button_widget.h"

#include "guest/display/rect_object.h"
#include "guest/input/controller_buttons.h"

constexpr Rgba kFrame = 0x000000E0;
constexpr s32 kKey = 4;

GUEST_FUNCTION(8008DE10, ButtonWidget::construct)
void ButtonWidget::construct(const char* name_, const Vec2i& place_, s32 value_, u32 framed) {
    Widget::construct(name_, place_);
    vtable = kTable;
    value = value_;
    if (!framed) return;
    Vec2i extent = floored(name->layout()), corner = floored(name->get_position());
    auto* frame = create<RectObject>(corner - Vec2i{32, 4}, Vec2i{2 * extent.x + 64, 2 * extent.y + 8}, kFrame,
                                     &current_draw_buffer_small);
    frame->set_key(kKey);
    children.append(frame);
}

GUEST_FUNCTION(8009C580, ButtonWidget::input)
s32 ButtonWidget::input(u32 buttons) { return buttons & kConfirmButton ? s32(value) : 0; }
