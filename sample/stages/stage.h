#pragma once

#include "guest/stage_play/play_setup.h"
#include "sample/landscape.h"
#include "sample/stages/placed_types.h"

// What a stage is made of. Each has a file of its own here.

// How high something stands where the land decides it.
constexpr s32 kOnFloor = -10000, kOnCeiling = -10001;

struct Placement {
    u32 type;
    s32 x, y;  // in pixels of the map, which begins a screen after the start: from -320 on
    s16 a = 0, b = 0, c = 0;
    s16 min_level = 0;
    u16 flags = 0;
};

constexpr Placement with_item(Placement p) { return p.flags |= 0x100, p; }
constexpr Placement mirrored(Placement p) { return p.flags |= 1, p; }  // it looks to the right
constexpr Placement from_level(s16 level, Placement p) { return p.min_level = level, p; }

struct Layer {
    u8 sheet;     // which of the stage's textures of tiles
    u8 parallax;  // in percent: how far it goes along with the stage
    Cells cells;
};

struct Stage {
    u32 number;              // above kStages: an extra stage
    const char* name;        // shown at its start
    const char* definition;
    const char* script;      // after that; it begins here, too, when the player comes back
    std::vector<Placement> placements;
    std::vector<Layer> layers = {};
    Cells ground = {};
    std::map<std::string, Bytes> pictures = {};  // executable/stage_maps.txt says which texture has which

    Cells lay_ground(TileSheet& sheet, MaskSheet& masks, const Land& floor, const Land& ceiling);  // -> how it looks
};

Stage stage_1(MaskSheet& masks);
Stage stage_2(MaskSheet& masks);
Stage stage_3(MaskSheet& masks);
Stage stage_4(MaskSheet& masks);
Stage stage_5(MaskSheet& masks);
Stage extra_stage(MaskSheet& masks);
