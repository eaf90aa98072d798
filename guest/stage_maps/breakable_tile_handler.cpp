/*
 * Removes a breakable tile from the map when its cell is hit, and reports whether there was one.
 */
#include "guest/stage_maps/breakable_tile_handler.h"

#include "guest/stage_maps/tile_layer.h"

GUEST_FUNCTION(80082320, TaskNode::nothing)  // its step

GUEST_FUNCTION(80082210, BreakableTileHandler::destroy)
void* BreakableTileHandler::destroy(s32 flag) { return FrameworkObject::destroy(flag); }

GUEST_FUNCTION(80082290, BreakableTileHandler::hit_cell)
u32 BreakableTileHandler::hit_cell(const Vec2i& cell) {
    if (map->layers.empty()) return 0;
    // Row by row: with a width of 20, cell (3, 2) is 43. The cell must lie inside the map.
    u32 i = u32(cell.y * map->width + cell.x);
    be_u16& tile = map->layers[0]->cells[i];
    if (tile != kBreakableTile) return 0;
    tile = 0;
    map->cells[i] = 0;
    return 1;
}
