/*
 * Draws a single picture from a draw command that is kept between frames. The constructors either
 * build the command from an image rectangle or copy a ready one. The setters change its texture,
 * window, pivot or palette, and draw() fills in the drawable's present state before pushing it.
 */
#include "guest/display/model_instance_b.h"

#include "guest/data/game_params.h"

namespace {

// The part both constructors share. It leaves the command unset, so the caller must fill it before
// the first draw.
void construct_sprite(ModelInstanceB* sprite, DrawTarget* target) {
    sprite->DrawObject::construct();
    sprite->vtable = ModelInstanceB::kTable;
    sprite->target = draw_target(target);
    sprite->tint_source = nullptr;
}

}  // namespace

GUEST_FUNCTION(800A8540, ModelInstanceB::construct)
void ModelInstanceB::construct(const ImageRect& image, DrawTarget* target_) {
    construct_sprite(this, target_);
    build_draw_command(&command, &image);
}

GUEST_FUNCTION(800A85D0, ModelInstanceB::construct_copy)
void ModelInstanceB::construct_copy(const DrawCommand& command_, DrawTarget* target_) {
    construct_sprite(this, target_);
    // Texture, window, pivot and palette come along with the copy, while draw() replaces its place
    // and look.
    command = command_;
}

GUEST_FUNCTION(800A86E0, ModelInstanceB::draw)
void ModelInstanceB::draw() {
    if (is_hidden()) return;
    // These four fields are overwritten on each visible draw, so a change must go through the
    // drawable, not the command.
    command.colour = tinted(get_colour(), stage_tint(tint_source));
    command.position = get_position();
    command.rotation = get_rotation();
    command.scale = get_scale();
    (*target)->push_command(command, get_key());
}

GUEST_FUNCTION(800A8940, ModelInstanceB::set_rect)
void ModelInstanceB::set_rect(const ImageRect& image) {
    command.source = {f32(image.x), f32(image.y)};
    command.size = {f32(image.width), f32(image.height)};
    command.pivot = {f32(image.pivot_x), f32(image.pivot_y)};
}

GUEST_FUNCTION(800A8880, ModelInstanceB::set_palette)
void ModelInstanceB::set_palette(const be_u16* palette) {
    // With fixed palettes the command keeps the palette it was built with.
    if (!game_params->fixed_palettes) command.palette = palette;
}

GUEST_FUNCTION(800A8870, ModelInstanceB::set_texture)
GUEST_FUNCTION(800A88A0, ModelInstanceB::set_source_origin)
GUEST_FUNCTION(800A88F0, ModelInstanceB::set_size)
GUEST_FUNCTION(800A8A80, ModelInstanceB::set_pivot)
GUEST_FUNCTION(800A86D0, ModelInstanceB::set_tint_source)
