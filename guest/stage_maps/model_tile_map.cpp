/*
 * Draws a layer with tiles made from the frames of two animations. construct turns each usable
 * frame into a prepared draw command in tile_records, first those of the growing animation, then
 * the grown ones; GrowingTileField relies on that order and on the durations. draw goes through
 * the cells in the window, finds the record by the cell's number, and sets its mirror flags and
 * position before pushing it.
 */
#include "guest/stage_maps/model_tile_map.h"

#include "guest/display/animation_set.h"
#include "guest/platform/os.h"

constexpr Constant<f32> kZero{0x8039CBE8}, kUnit{0x8039CBFC}, kScale{0x8039CC08};
constexpr Text kNoSinglePart{0x802435EC};
constexpr u32 kImageBase = 2;
constexpr u32 kFrontTiles = 3;  // the last ones, before the others on the screen

// A frame that isn't one single part makes no tile, and the next one takes its number.
static void add_tiles(ModelTileMap* map, u32 animation) {
    for (u32 frame : times(animation_set->frame_count(animation))) {
        auto parts = animation_set->build_geometry(animation, frame, kImageBase, {kZero, kZero}, 0, {kUnit, kUnit},
                                                   kZero, 0xFFFFFFFF);
        if (parts.size() != 1) {
            OSReport(kNoSinglePart);
            continue;
        }
        DrawCommand& command = parts[0];
        command.colour = map->get_colour();
        command.scale = command.scale * kScale;
        map->tile_records.push_back({command, animation_set->frame_duration(animation, frame)});
    }
}

GUEST_FUNCTION(80081700, ModelTileMap::construct)
void ModelTileMap::construct(StageMap* owner_, u32 texture_, u32 flags_, u8 opacity_, const Vec2& parallax_) {
    TileLayer::construct(owner_, texture_, flags_, opacity_, parallax_, 0);
    vtable = kTable;
    tile_records.construct();
    add_tiles(this, kGrowAnimation);
    // Taken between the two calls, since frames may be left out. It is also the index of the first
    // grown record.
    growing_tiles = s32(tile_records.size());
    add_tiles(this, kGrownAnimation);
}

GUEST_FUNCTION(80081D70, ModelTileMap::destroy)
void* ModelTileMap::destroy(s32 flag) {
    tile_records.destroy(-1);
    return TileLayer::destroy(flag);
}

// Its tiles are ground: they scroll with the stage, don't repeat themselves, and stay as bright as they are.
GUEST_FUNCTION(80081E10, ModelTileMap::draw)
void ModelTileMap::draw() {
    if (!cells) return;
    DrawCommandBuffer* target = current_draw_buffer_large;
    s32 front = get_key(), back = front + 1;
    CellWindow window(scroll);
    for (s32 r = 0; r < CellWindow::kRows; ++r, irq_check()) {
        s32 row = window.row + r;
        if (row < 0 || row >= height) continue;
        for (s32 c = 0; c < CellWindow::kColumns; ++c) {
            s32 column = window.column + c;
            if (column < 0 || column >= width) continue;
            u32 cell = cells[row * width + column], tile = cell & 0x3FFF, tiles = tile_records.size();
            // 0 is an empty cell, and the numbers count records from 1.
            if (tile == 0 || tile > tiles) continue;
            DrawCommand& command = tile_records[tile - 1].command;
            // Cells with the same tile share a record, so the mirror flags of the one before are
            // cleared first. Cell 0x8005 is tile 5, and its mirror value 2 lands in bit 23.
            command.flags = (command.flags & ~(kMirrorX | kMirrorY)) | cell >> 14 << 22;
            command.position = {f32(window.x + c * CellWindow::kCellSize), f32(window.y + r * CellWindow::kCellSize)};
            // Of 20 tiles, 18 to 20 get the front key.
            target->push_command(command, tile + kFrontTiles > tiles ? front : back);
        }
    }
}
