/*
 * Declares the map object that clears breakable tiles when they are hit.
 */
#pragma once

#include "guest/stage_maps/stage_map.h"

// Ground that breaks away when it is hit.
struct BreakableTileHandler : CellObject {
    static constexpr Address kTable = 0x802437C0;
    // The one tile number that hit_cell removes; cells with another number stay as they are.
    static constexpr u16 kBreakableTile = 65;

    void construct(StageMap* map_) {
        FrameworkObject::construct();
        vtable = kTable;
        map = map_;
    }
    void* destroy(s32 flag);

    u32 hit_cell(const Vec2i& cell);
};
static_assert(sizeof(BreakableTileHandler) == 116);
