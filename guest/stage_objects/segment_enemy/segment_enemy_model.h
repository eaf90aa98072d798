#pragma once

#include "guest/display/trailing_model.h"

struct SegmentLargeEnemy;

// The body of the segment enemy. It turns its two struts itself.
struct SegmentEnemyModel : TrailingModel {
    static constexpr Address kTable = 0x802402C4;

    Ptr<SegmentLargeEnemy> enemy;

    void construct(SegmentLargeEnemy* enemy);

    void adjust_command(DrawCommand* command, s32 tag);
};
static_assert(sizeof(SegmentEnemyModel) == 228);
