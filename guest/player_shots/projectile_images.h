#pragma once

#include "guest/app/draw_commands.h"

// Pictures of the player's projectiles that aren't animated.

// Missiles and bombs, by the kind of the ship. These fly to the right; the sixteen directions stand side by side in the
// same row, from the texture's left end.
constexpr Table<ImageRect> kPlayerSideCells{0x802D6A70};

enum PlayerShotCell : u32 { kLineCell, kBeamCell, kWallCell, kHighWallCell };
constexpr Table<ImageRect> kPlayerShotCells{0x802D6B10};

void player_side_file_static_init();
void player_shot_file_static_init();
