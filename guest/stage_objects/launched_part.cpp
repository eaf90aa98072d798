/*
 * Flies a small attacking sprite along a constant velocity, on top of the scrolling, until it hits
 * something or leaves the field. The first update makes the sprite and picks its picture from the
 * direction of flight; later ones move it, switch between two rows of pictures and add its hit
 * box.
 */
#include "guest/stage_objects/launched_part.h"

#include "guest/display/model_instance_b.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

namespace {

constexpr Constant<f32> kNone{0x8039C468}, kUnit{0x8039C4C4}, kModelScale{0x8039C494}, kFieldMargin{0x8039C528};
constexpr Constant<f32> kHalfDirection{0x8039C560}, kDirection{0x8039C564};  // in degrees
constexpr Global<ImageRect> kImage{0x802D78D8};  // the first of 16 in a row, with a second row below

constexpr s32 kDrawKey = 7, kCell = 16;

}  // namespace

GUEST_FUNCTION(800565D0, LaunchedPart::construct)
void LaunchedPart::construct(PlayStage* owner_, const Vec2& place, const Vec2& velocity_, const be_u16* palette_) {
    SimpleObject::construct(owner_, place, velocity_);
    vtable = kTable;
    frame = 0;
    palette = palette_;
    set_weight(kUnit);
}

GUEST_FUNCTION(80057E70, SimpleObject::destroy)

GUEST_FUNCTION(80056660, LaunchedPart::update)
void LaunchedPart::update() {
    owner->apply_scroll(position);
    if (hit_partner || hit_strength != kNone) return finish();
    ++frame;
    if (phase == kAppearing) appear();
    position += velocity;
    // Only a part with a palette ends at terrain; one without flies through.
    if (palette && terrain_hit({0, 0})) return finish();
    if (is_off_field({kFieldMargin, kFieldMargin})) return finish();

    // The row changes every two frames: direction 3 in frame 2 shows the cell 48 to the right and
    // 16 down.
    sprite->set_source_origin({kImage->x + kCell * direction, kImage->y + kCell * (frame / 2 % 2)});
    sprite->set_position(position);
    add_hit_box(kAttack, Rect::around(floored(position), 4, 4), kUnit);
}

void LaunchedPart::appear() {
    phase = kFlying;
    sprite = create<ModelInstanceB>(kImage);
    sprite->set_scale(kModelScale);
    sprite->set_key(kDrawKey);
    sprite->set_palette(palette);
    sprite->set_position(position);  // where it is seen if it ends in this frame
    children.append(sprite);
    // Rounds to the nearest of 16 directions, then shifts by half a circle. With steps of 22.5, 90
    // degrees gives 4 and so 12; the mask also wraps negative results.
    direction = (to_s32(std::floor((angle_of(velocity) + kHalfDirection) / kDirection)) + 8) & 15;
}
