/*
 * Fills in the globals that the player's code reads: speeds, offsets, the cells of three ships and
 * the eight direction vectors. The constants come from guest memory, so this has to run before any
 * of those globals is used.
 */
#include "guest/player/player_data.h"

#include "runtime/core/loops.h"

namespace {

constexpr Constant<f32> kZero{0x8039BA48}, kUnit{0x8039BA54}, kMinusUnit{0x8039BB04};
constexpr Constant<f32> kSlant{0x8039BB08}, kMinusSlant{0x8039BB0C};  // half right, half left
constexpr Constant<f32> kShotSpeed{0x8039BAE4}, kOptionDistance{0x8039BB00}, kShieldDistance{0x8039BB10};

constexpr Global<Vec2i> second_ship_origin{0x8039A680};

void add_ship(u32 first, Vec2i origin, u32 cells_in_row) {
    constexpr s32 kSize = 24;
    for (u32 i : times(kShipCells)) {
        // Cells run along rows from the origin. With 10 in a row, cell 11 lies in column 1 of row
        // 1, at origin + (24, 24).
        s32 x = origin.x + s32(i % cells_in_row) * kSize, y = origin.y + s32(i / cells_in_row) * kSize;
        ship_cells[first + i] = {0, x, y, kSize, kSize, kSize / 2, kSize / 2, 0};
    }
}

}  // namespace

GUEST_FUNCTION(800294D0, player_file_static_init)
void player_file_static_init() {
    shot_velocity = {kShotSpeed, kZero};
    option_offset = {kOptionDistance, kZero};
    shield_offset = {kShieldDistance, kZero};

    // Must be set before the second add_ship reads it.
    second_ship_origin = {248, 32};
    add_ship(0, {0, 0}, 10);
    add_ship(kShipCells, second_ship_origin, 10);
    // All 13 cells of this ship fit in one row, whereas the other two wrap after 10.
    add_ship(2 * kShipCells, {40, 312}, 13);

    // y grows downwards, so up is negative.
    direction_vectors[kUp] = {kZero, kMinusUnit};
    direction_vectors[kUpRight] = {kSlant, kMinusSlant};
    direction_vectors[kRight] = {kUnit, kZero};
    direction_vectors[kDownRight] = {kSlant, kSlant};
    direction_vectors[kDown] = {kZero, kUnit};
    direction_vectors[kDownLeft] = {kMinusSlant, kSlant};
    direction_vectors[kLeft] = {kMinusUnit, kZero};
    direction_vectors[kUpLeft] = {kMinusSlant, kMinusSlant};
}
