/*
 * Alters the drawing of an enemy's body to match its owner's hit points. part_hook() gets a part's
 * draw command and tag, hides the plates that part_intact() reports as lost, and swaps the picture
 * of a weak core. find_model_part() stands apart: it looks up the geometry of a tagged part in the
 * frame that a model shows.
 */
#include "guest/stage_objects/parts_enemy/parts_body_model.h"

#include "guest/stage_objects/parts_enemy/interp_parts_enemy.h"

namespace {

constexpr Constant<f32> kNoSize{0x8039B6C0}, kUpright{0x8039B6C0}, kNaturalSize{0x8039B6BC};

constexpr u32 kImages = 4;
constexpr s32 kLastPlatePoints = 10, kPlatePoints = 5;  // the hit points with which plates are still there
constexpr s32 kWeak = 5;

void make_plain(DrawCommand* command) {
    command->colour = 0xFFFFFFFF;
    command->palette = nullptr;
}

}  // namespace

void PartsBodyModel::construct(InterpPartsEnemy* owner_) {
    TrailingModel::construct(kImages);
    vtable = kTable;
    owner = owner_;
}

GUEST_FUNCTION(80014AC0, PartsBodyModel::part_intact)
bool PartsBodyModel::part_intact(s32 tag) {
    s32 plate = tag - kFirstPlate;
    if (plate < 0 || plate >= kPlates) return true;
    // Tags 10 to 13 need at least 10, 15, 20 and 25 hit points, so the highest tag goes first: at
    // 17, plates 10 and 11 are left.
    return to_s32(owner->hit_points) >= kLastPlatePoints + kPlatePoints * plate;
}

// The damaged core lies behind the sound one in the texture.
GUEST_FUNCTION(80018050, PartsBodyModel::part_hook)
void PartsBodyModel::part_hook(DrawCommand* command, s32 tag) {
    // The core's tag, 20, lies outside the plate range, so it counts as intact and gets to the
    // second test.
    if (!part_intact(tag)) command->size.x = kNoSize;
    else if (tag == kCore && to_s32(owner->hit_points) < kWeak) command->source.x += command->size.x;
}

GUEST_FUNCTION(80014B40, make_plain)

GUEST_FUNCTION(80014B60, find_model_part)
bool find_model_part(ModelInstance* model, DrawCommand* command, s32 tag) {
    // The search ends at the first part without a tag, even if tagged ones follow. On false, the
    // command is left as it was.
    u32 animation = model->get_anim(), frame = model->get_frame();
    for (u32 part : times(animation_set->part_count(animation, frame))) {
        Animation::Tag* found = animation_set->part_tag(animation, frame, part);
        if (!found) return false;
        if (found->number != tag) continue;
        *command = animation_set->frame_geometry(animation, frame, part, 0, {kNaturalSize, kNaturalSize}, 0xFFFFFFFF,
                                                 kUpright);
        return true;
    }
    return false;
}
