#pragma once

#include "guest/app/draw_commands.h"

// What the player's files fill in at the start of the program.

enum Direction : u32 { kUp, kUpRight, kRight, kDownRight, kDown, kDownLeft, kLeft, kUpLeft, kDirections };
constexpr Global<Vec2[kDirections]> direction_vectors{0x802D6A30};

constexpr Global<Vec2> shot_velocity{0x8039A670};
constexpr Global<Vec2> option_offset{0x8039A678};  // from the player's place to that which its options follow
constexpr Global<Vec2> shield_offset{0x8039A688};

// The pictures of a ship: level, then six steps down, then six up. Most kinds of ships share the first.
constexpr u32 kBankSteps = 6, kShipCells = 1 + 2 * kBankSteps;
constexpr Global<ImageRect[3 * kShipCells]> ship_cells{0x802D6550};
inline u32 first_ship_cell(u32 ship_kind) { return ship_kind == 3 ? kShipCells : ship_kind == 4 ? 2 * kShipCells : 0; }

void player_file_static_init();
