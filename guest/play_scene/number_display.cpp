/*
 * Draws a number from the left, one cell for each decimal place, by dividing through a falling
 * power of ten. The digits come from one image in which they lie side by side, starting at zero.
 */
#include "guest/play_scene/number_display.h"

#include "runtime/core/loops.h"

constexpr Constant<f32> kScale{0x8039CD54};

GUEST_FUNCTION(80089D40, NumberDisplay::construct)
void NumberDisplay::construct(const ImageRect* zero_, s32 cells_, u8 leading_zeros_) {
    DrawObject::construct();
    vtable = kTable;
    value = 0;
    cells = cells_;
    spacing = 0;
    leading_zeros = leading_zeros_;
    zero = zero_;
    set_scale(kScale);
}

GUEST_FUNCTION(8008A380, TaskNode::destroy)
GUEST_FUNCTION(80089DD0, NumberDisplay::set_value)

GUEST_FUNCTION(80089DE0, NumberDisplay::draw)
void NumberDisplay::draw() {
    if (is_hidden()) return;
    DrawCommand command;
    build_draw_command(&command, zero);
    command.scale = get_scale();
    command.position = get_position();
    // The step is made whole, so the cells lie a whole number of units apart.
    f32 step = f32(to_s32(command.scale.x * f32(spacing + zero->width)));
    u32 unit = 1;  // of the first cell
    // 4 cells give 1000.
    for ([[maybe_unused]] u32 i : times(cells - 1)) unit *= 10;
    u32 rest = u32(value);
    if (value < 0) {  // shown without a sign, but one cell further right
        // Negating the unsigned copy also works for the smallest s32, whose positive value
        // wouldn't fit in one.
        rest = -rest;
        command.position.x += step;
    }

    bool started = leading_zeros;
    for (u32 i : times(cells)) {
        u32 digit = rest / unit;
        // The last cell counts as started, so 0 still shows one digit. In 4 cells, 42 without
        // leading zeros leaves two blank and shows 4 and 2.
        started |= digit != 0 || i + 1 == u32(cells);
        if (started) {
            command.source.x = f32(zero->x) + f32(digit) * command.size.x;
            command.colour = get_colour();
            current_draw_buffer_small->push_command(command, get_key());
        }
        rest -= digit * unit;
        unit /= 10;
        // Blank cells take up room too, which keeps the units in the same place.
        command.position.x += step;
    }
}
