/*
 * Adjusts the draw commands of the enemy's body so that the two struts swing about their roots, by
 * the angles that add_strut in the enemy works out.
 */
#include "guest/stage_objects/segment_enemy/segment_enemy_model.h"

#include "guest/stage_objects/segment_enemy/segment_large_enemy.h"

namespace {

constexpr Constant<f32> kUpright{0x8039C2E0}, kRootX{0x8039C458}, kRootY{0x8039C45C};

constexpr u32 kImages = 5;
constexpr s32 kUpperStrut = 10, kLowerStrut = 11;

}  // namespace

void SegmentEnemyModel::construct(SegmentLargeEnemy* enemy_) {
    TrailingModel::construct(kImages);
    vtable = kTable;
    enemy = enemy_;
}

GUEST_FUNCTION(80051460, TaskNode::destroy)

// A strut turns about its root, not about its middle.
GUEST_FUNCTION(80051220, SegmentEnemyModel::adjust_command)
void SegmentEnemyModel::adjust_command(DrawCommand* command, s32 tag) {
    if (tag < kUpperStrut) return;
    const Vec2 root{kRootX, kRootY}, shift = command->pivot - root;
    // Moving the pivot alone would shift the picture. At scale 2, a pivot 16 pixels past the root
    // takes 32 off the position, and the unturned picture stays in place.
    command->position -= {command->scale.x * shift.x, command->scale.y * shift.y};
    command->pivot = root;
    command->rotation = tag <= kLowerStrut ? f32(enemy->strut_angles[tag - kUpperStrut]) : f32(kUpright);
}
