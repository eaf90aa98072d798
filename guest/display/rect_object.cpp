/*
 * Draws a filled rectangle, refreshing its colour and place from the drawable before each push.
 */
#include "guest/display/rect_object.h"

GUEST_FUNCTION(800A8AA0, RectObject::construct)
void RectObject::construct(const Vec2i& place, const Vec2i& size, Rgba colour_, DrawTarget* target_) {
    DrawObject::construct();
    vtable = kTable;
    rect = {Vec2(place), Vec2(size), colour_};
    target = draw_target(target_);
    // draw() reads the drawable's own colour and position, so the starting values must be stored
    // there too.
    set_colour(colour_);
    set_position(place);
}

GUEST_FUNCTION(800A8BE0, RectObject::draw)
void RectObject::draw() {
    if (is_hidden()) return;
    rect.colour = get_colour();
    rect.position = get_position();
    (*target)->push_rect(rect, get_key());
}
