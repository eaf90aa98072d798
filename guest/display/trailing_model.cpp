/*
 * Draws the tagged parts of an animation at places the model passed earlier. Each visible update
 * of a tagged animation records the position in a ring of 16 and draws the parts one by one, each
 * with its own lag. The base class then only advances the animation. start_trail() must fill the
 * ring before the first update, because looking back reads places that no update has written yet.
 */
#include "guest/display/trailing_model.h"

#include <cmath>

constexpr Constant<f32> kNoSize{0x8039CE88};
constexpr Constant<f32> kTenths{0x8039CE8C};  // of a frame

GUEST_FUNCTION(800A5B80, TrailingModel::construct)
void TrailingModel::construct(u32 image_base_) {
    ModelInstance::construct(image_base_);
    vtable = kTable;
}

GUEST_FUNCTION(800A61A0, TrailingModel::change_part)

void TrailingModel::start_trail(Vec2 place) {
    newest = 0;
    for (Vec2& old : trail) old = place;
}

GUEST_FUNCTION(800A5C20, TrailingModel::update)
void TrailingModel::update() {
    // Without tags the model draws as a plain one, and the trail isn't recorded.
    if (!animations->is_tagged(animation)) return draw();
    bool visible = !is_hidden();
    // Hidden so that draw() doesn't show the whole frame as well. The parts come first because
    // draw() may step to another frame.
    hide();
    if (visible) draw_parts();
    draw();  // hidden as it is now, it only goes on with its animation
    if (visible) show();
}

void TrailingModel::draw_parts() {
    newest = (newest + 1) % std::size(trail);
    trail[newest] = get_position();
    u32 count = animations->part_count(animation, frame);
    // Goes from the last part to the first.
    for (u32 i : times(count)) draw_part(count - 1 - i);
}

void TrailingModel::draw_part(u32 part) {
    Animation::Tag* tag = animations->part_tag(animation, frame, part);
    if (!tag) return;
    OnGuestStack<DrawCommand> command(
        animations->frame_geometry(animation, frame, part, image_base, get_scale(), get_colour(), get_rotation()));
    // A lag of 100 means the present place; a lag of 85 gives 15 tenths, one and a half frames
    // ago.
    Vec2 place = place_before(100 - tag->lag);
    command->position += {std::floor(place.x), std::floor(place.y)};
    if (tag->number != 0) {
        // Called through the table, so that a derived class's version is reached.
        call<vt::change_part>(command.get(), tag->number);
        if (command->size.x == kNoSize || command->size.y == kNoSize) return;
    }
    command->colour = tinted(command->colour, stage_tint(tint_source));
    draw_buffer_single->push_command(*command, get_key());
}

// Takes 0 to 150 tenths: 150 reads the oldest of the 16 places, and beyond that the ring comes
// round to the newest.
Vec2 TrailingModel::place_before(s32 tenths) {
    s32 frames = tenths / 10, rest = tenths % 10;
    // The unsigned difference may wrap: newest 0 less 1 still gives 15, because 16 divides the
    // range of u32.
    Vec2 later = trail[(newest - u32(frames)) % std::size(trail)];
    Vec2 earlier = trail[(newest - u32(frames) - 1) % std::size(trail)];
    auto between = [&](f32 a, f32 b) { return a + (b - a) * f32(rest) / kTenths; };
    return rest ? Vec2{between(later.x, earlier.x), between(later.y, earlier.y)} : later;
}
