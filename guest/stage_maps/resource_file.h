#pragma once

#include "runtime/core/memory.h"

// The binary file of a stage map: pictures of tiles for each layer, what is placed along the way, and the ground. Files
// are little-endian, and StageMap::resource_swap_records turns them in place.

// What appears when the stage has scrolled to it.
struct PlacementRecord {
    // Those that the code tells apart. A table of the executable says what each of them, and all others, create.
    enum Type : u32 {
        // StageEventObject: what happens to the stage when the field gets there, and by which parameters
        kRestartPoint = 1,  // first and last row that the view reaches
        kMusic = 2,         // track
        kLayerFade = 3,     // layer, opacity, frames
        kView = 4,          // first row, the one below the last, frames until it reaches them
        kExit = 6,

        // What stands on the ground, where others of its kind hang from above
        kWalker = 8,         // AimedShooterEnemy
        kMarcher = 10,       // AimedShooterEnemy
        kTurret = 21,        // PatternShooterEnemy
        kHopper = 23,        // TerrainAimedShooter
        kJumper = 25,        // TerrainRandomShooter
        kCannon = 27,        // TerrainCannonEnemy
        kVent = 31,          // EffectBurstEnemy
        kStrongTurret = 34,  // PatternShooterEnemy
        kLid = 37,           // SpawnerEnemyB
        kArm = 42,           // DualStateSolidEnemy
        kStrongArm = 44,     // DualStateSolidEnemy
        kArch = 58,          // BreakablePart

        // The first of several
        kCarrier = 45,    // PartCarrierObject without turrets; the next ones have one to three
        kPartChain = 52,  // PartArrayEnemy: four ways to fly
        kLauncher = 63,   // WaveLauncherEnemy on the ground; the next ones on walls and above

        kChainItem = 71,  // DropItem
    };

    be_u32 type;
    be_s32 x, y;  // in pixels of the map; half of that in the file
    be_u16 flags;
    be_s16 param_a, param_b, param_c, param_d, param_e, param_f;  // what they mean depends on the type
    be_s16 min_level;                                             // it appears only when the game is that hard

    bool carries_item() const { return flags & 0x100; }
};
static_assert(sizeof(PlacementRecord) == 28);

struct ResourceLayerEntry {
    u8 sheet;     // tile sheet: texture slot 7 and up
    u8 flags;     // the low two bits choose its draw flags
    u8 opacity;   // in percent
    u8 parallax;  // likewise: how far it goes along with the stage
    u8 unused[12];
};
static_assert(sizeof(ResourceLayerEntry) == 16);

struct ResourceHeader {
    be_u32 layer_count;
    be_u32 width, height;  // of the ground and of every layer, in cells
    be_u32 unused_12;
    u8 unused_16[8];
    be_u32 stage;
    be_u32 body;  // where the layers start

    u32 cell_count() { return width * height; }
    ResourceLayerEntry* layers() { return reinterpret_cast<ResourceLayerEntry*>(reinterpret_cast<u8*>(this) + body); }
    be_u16* tiles(u32 layer) { return reinterpret_cast<be_u16*>(layers() + layer_count) + layer * cell_count(); }
    be_u32& record_count() { return *reinterpret_cast<be_u32*>(tiles(layer_count)); }
    PlacementRecord* records() { return reinterpret_cast<PlacementRecord*>(&record_count() + 1); }
    be_u16* ground() { return reinterpret_cast<be_u16*>(records() + record_count()); }
};
static_assert(sizeof(ResourceHeader) == 32);
