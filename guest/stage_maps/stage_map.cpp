/*
 * Keeps a stage's ground as a grid of tile numbers and tells whether a point on the screen touches
 * it. load_masks turns a picture into a bit mask for each tile, while allocate_grid and store_cell
 * set up the cells. hit_test joins the two: it adds the horizontal scroll to the point, finds the
 * cell and then the bit in its tile's mask, and may pass the question on to ground_list.
 */
#include "guest/stage_maps/stage_map.h"

#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/file_buffer.h"
#include "guest/stage_runtime/hit_list.h"

#include <cstring>

namespace {

constexpr Constant<f32> kZero{0x8039CBE8};
constexpr Text kMaskSheet{0x80243320}, kNoMasks{0x80243338};

constexpr u32 kMaskSize = 8;  // texels across and down, and bytes

// The rows of the picture come from the bottom up.
bool is_solid(const FileBuffer& sheet, u32 x, u32 y) {
    // With a width of 16 and a height of 8, y = 0 starts at texel 112. At 4 bits a texel, x = 3 is
    // then in byte 56 + 1 = 57, in the low half, as the left texel of a pair has the high half.
    u32 row = sheet.width * (sheet.height - 1 - y);
    if (sheet.bits_per_pixel == 8) return sheet.pixels[row + x] != 0;
    if (sheet.bits_per_pixel != 4) return false;
    u8 pair = sheet.pixels[row / 2 + x / 2];
    return (x % 2 == 0 ? pair >> 4 : pair & 15) != 0;
}

u8 mask_row(const FileBuffer& sheet, u32 left, u32 y) {
    u8 row = 0;
    // The leftmost texel goes to bit 0, as hit_test expects: solid texels 0 and 2 give 5.
    for (u32 x = 0; x < kMaskSize; ++x) row |= u8(is_solid(sheet, left + x, y) << x);
    return row;
}

}  // namespace

GUEST_FUNCTION(8007C4C0, StageMap::construct)
void StageMap::construct(PlayStage* owner_) {
    TaskNode::construct(kTable);
    owner = owner_;
    scroll = shake = background_scroll = {kZero, kZero};
    ramp_start = ramp_end = kZero;
    load_masks(kMaskSheet);
    objects = make_parallel_list(0);
}

// The layers belong to the list of objects.
GUEST_FUNCTION(8007C600, StageMap::destroy)
void* StageMap::destroy(s32 flag) {
    delete_node(objects);
    game_delete_array(records);
    game_delete_array(cells);
    game_delete_array(tile_masks);
    delete_node(dot_field);
    layers.destroy(-1);
    resource.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(8007C5F0, TaskNode::nothing)

GUEST_FUNCTION(8007C780, StageMap::load_masks)
void StageMap::load_masks(const char* path) {
    FileBuffer sheet(path);
    if (sheet.bits_per_pixel == 0) return OSReport(kNoMasks, path);
    u32 columns = sheet.width / kMaskSize, rows = sheet.height / kMaskSize;
    game_delete_array(tile_masks);
    // Tiles are numbered along the rows: a sheet of 128 x 32 texels gives 16 * 4 = 64 masks, and
    // tile 17 is the second one in the second row.
    mask_count = columns * rows;
    tile_masks = static_cast<u8*>(game_new_array(mask_count * kMaskSize));
    u8* mask = tile_masks;
    for (u32 row : times(rows)) {
        for (u32 column : times(columns))
            for (u32 y = 0; y < kMaskSize; ++y) *mask++ = mask_row(sheet, column * kMaskSize, row * kMaskSize + y);
    }
}

GUEST_FUNCTION(8007C710, StageMap::allocate_grid)
void StageMap::allocate_grid(const Vec2i& size) {
    game_delete_array(cells);
    width = size.x, height = size.y;
    cells = static_cast<be_u16*>(game_new_array(u32(cell_count() * sizeof(be_u16))));
}

GUEST_FUNCTION(8007FB40, StageMap::clear_grid)
void StageMap::clear_grid() {
    if (cells) std::memset(cells, 0, cell_count() * sizeof(be_u16));
}

GUEST_FUNCTION(8007FF00, StageMap::store_cell)
void StageMap::store_cell(const Vec2i& cell, u16 tile) {
    if (contains(cell)) cells[cell.y * width + cell.x] = tile;
}

GUEST_FUNCTION(8007F950, StageMap::stage_index)
GUEST_FUNCTION(8007FDA0, StageMap::wrap_flag)
GUEST_FUNCTION(8007FD90, StageMap::set_wrap_flag)
GUEST_FUNCTION(8007FDB0, StageMap::layer_count)
GUEST_FUNCTION(8007FDC0, StageMap::layer)
GUEST_FUNCTION(8007FDD0, StageMap::background)

GUEST_FUNCTION(8007F960, StageMap::hit_test)
u32 StageMap::hit_test(const Vec2i& point, s32 with_objects) {
    s64 x = s64(point.x) + to_s32(scroll.x), y = point.y;
    s64 right = s64(width) * kCellSize, bottom = s64(height) * kCellSize;
    // Beyond the sides there is no grid to ask, so ground_list decides even if with_objects is 0.
    if (x < 0 || x >= right) return ground_list->query(point, nullptr);
    // A negative y leaves a negative remainder, hence the second one: if bottom is 480, -3 becomes
    // 477.
    if (wraps && bottom > 0) y = (y % bottom + bottom) % bottom;
    if (y < 0 || y >= bottom || !cells) return 0;
    u32 tile = cells[y / kCellSize * width + x / kCellSize];
    if (tile != 0 && tile < mask_count) {
        // Map pixel x = 21, y = 37 lies in column 1, row 2; its bit is 10 % 8 = 2, in mask byte 18
        // % 8 = 2.
        u8 mask = tile_masks[tile * kMaskSize + y / 2 % kMaskSize];
        if (mask >> x / 2 % kMaskSize & 1) return 1;
    }
    return with_objects ? ground_list->query(point, nullptr) : 0;
}

GUEST_FUNCTION(8007FB60, StageMap::strike_ground)

GUEST_FUNCTION(8007FCA0, StageMap::strike_ground_at)
s32 StageMap::strike_ground_at(const Vec2i& point) {
    if (!cell_object) return 0;
    s64 x = s64(point.x) + floored(scroll).x;
    OnGuestStack<Vec2i> cell(Vec2i{s32(x / kCellSize), point.y / kCellSize});
    return contains(*cell) ? s32(cell_object->call<CellObject::vt::hit_cell>(*cell)) : 0;
}
