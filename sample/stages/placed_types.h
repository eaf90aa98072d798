#pragma once

#include "guest/stage_maps/resource_file.h"

// What comes into play on the way: the types that the game's code has names for, and here the others that
// executable/stage_runtime.txt lists. Two more numbers say how: a and b.
using enum PlacementRecord::Type;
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

    // What hangs from above. The game's code names those that stand on the ground
    kWalkerAbove = 7, kMarcherAbove = 9, kTurretAbove = 20, kStrongTurretAbove = 33,
    kHopperAbove = 22, kJumperAbove = 24, kCannonAbove = 26,
    kArmAbove = 41, kStrongArmAbove = 43, kArchAbove = 57,
    kVentAbove = 30,     // with an item's flag its dust is red
    kLidAbove = 36,      // enemies a time, frames between them
    kLauncherAbove = 65, // 64 and 66: on walls, to its left and to its right

    // What is in the way
    kHatch = 12,         // enemies a time, frames between them
    kDebris = 15,        // rocks, the height of the swarm
    kSolidPart = 18,
    kGate = 19,          // its length
    kChildLauncher = 32,
    kGunship = 35,       // speed up or down, guns above, guns below: a digit each
    kBlocks = 38,        // where in the field they slide in
    kHorizon = 39,       // 0, half of where it has left the field, frames that it fades away

    // Large enemies
    kSegmentEnemy = 16, kSummoner = 17, kAssembly = 49, kScriptTarget = 50,

    // Items and points
    kSpareItem = 51,     // for who has taken fewer than that
    kExtraLife = 70,     // how many in one
    kBonus = 40,         // tenths of the points, height of the place
};
