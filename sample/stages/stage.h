#pragma once

#include "sample/landscape.h"

#include <span>

// What a stage is made of. Each has a file of its own here.

// What comes into play on the way; executable/collision.txt has the same numbers. Two more numbers say how: a and b.
enum PlacedType : u32 {
    // Formations
    kLine = 0,
    kTwoWaves = 56,      // how far up and down
    kLoops = 59,         // from behind: never at the height where the player comes back
    kRow = 60,           // members, distance

    // What flies
    kSeeker = 5,
    kSineHomer = 61,
    kWaveShooter = 62,   // where in its wave it begins
    kPhasedShooter = 11, // how it leaves
    kHomer = 13,         // frames before it starts, distance from the player at which it does
    kSplitter = 14,      // how often it splits
    kWaveEnemy = 29,
    kChildBearer = 28,
    kPartChain = 52,     // to 55: in four ways

    // What stands on the ground or hangs from above
    kWalkerAbove = 7, kWalker = 8,
    kMarcherAbove = 9, kMarcher = 10,
    kTurretAbove = 20, kTurret = 21,
    kHopperAbove = 22, kHopper = 23,
    kJumperAbove = 24, kJumper = 25,
    kCannonAbove = 26, kCannon = 27,
    kStrongTurretAbove = 33, kStrongTurret = 34,
    kHatch = 12,         // enemies a time, frames between them
    kLidAbove = 36, kLid = 37,  // likewise
    kLauncher = 63, kLauncherAbove = 65,  // 64 and 66: on walls, to its left and to its right

    // What is in the way
    kDebris = 15,        // rocks, the height of the swarm
    kSolidPart = 18,
    kGate = 19,          // its length
    kVentAbove = 30, kVent = 31,  // with an item's flag its dust is red
    kChildLauncher = 32,
    kGunship = 35,       // speed up or down, guns above, guns below: a digit each
    kBlocks = 38,        // where in the field they slide in
    kHorizon = 39,       // 0, half of where it has left the field, frames that it fades away
    kArmAbove = 41, kArm = 42,
    kStrongArmAbove = 43, kStrongArm = 44,
    kCarrier = 45,       // 46 to 48: with one to three turrets
    kArchAbove = 57, kArch = 58,

    // Large enemies
    kSegmentEnemy = 16, kSummoner = 17, kAssembly = 49, kScriptTarget = 50,

    // Items and points
    kSpareItem = 51,     // for who has taken fewer than that
    kExtraLife = 70,     // how many in one
    kChainItem = 71,
    kBonus = 40,         // tenths of the points, height of the place

    // What happens to the stage when the field gets there
    kRestartPoint = 1,   // first and last row that the view reaches
    kMusic = 2,          // track
    kLayerFade = 3,      // layer, opacity, frames
    kView = 4,           // first row, the one below the last, frames until it reaches them
    kExit = 6,           // to the extra stage
};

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
    int number;              // above 5: an extra stage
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
