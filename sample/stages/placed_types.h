#pragma once

#include "guest/stage_maps/resource_file.h"

// What comes into play on the way: the types that the game's code has names for, and here the others that
// executable/stage_runtime.txt lists. Each has its class beside it. Up to three more numbers say how: a, b and c.
//
// Not every stage has the pictures for all of them: gunships fly in 4 and 5, blocks are in 3 and 5, vents in 3, the
// horizon in 5, gates anywhere but in 2, and large enemies each in its own stage. executable/stage_play.txt and
// stage_maps.txt list the textures of each, and sheets.cpp says what they show.
//
// A restart point counts when it scrolls in and has reached the left end. Who comes back has it beside the ship: what
// lies less than 640 pixels behind it is in the field then, and no restart point there will count. So one stands right
// behind each place where the stage stops, and the next one far enough from it. What lies less than 384 pixels behind it
// isn't there for who comes back, so exits stand further on: their hoops always show.
using enum PlacementRecord::Type;
enum PlacedType : u32 {
    // Formations
    kLine = 0,       // FormationEnemyA
    kTwoWaves = 56,  // FormationEnemyB: how far up and down
    kLoops = 59,     // FormationEnemyC: from behind, never at the height where the player comes back
    kRow = 60,       // FormationEnemyD: members, distance

    // What flies
    kSeeker = 5,          // SeekerEnemy
    kSineHomer = 61,      // SineHomingEnemy
    kWaveShooter = 62,    // WaveShooterEnemy: where in its wave it begins
    kPhasedShooter = 11,  // PhasedShooterEnemy: how it leaves
    kHomer = 13,          // HomingEnemy: frames before it starts, distance from the player at which it does
    kSplitter = 14,       // SelfSpawningEnemy: how often it splits
    kWaveEnemy = 29,      // WaveEnemy
    kChildBearer = 28,    // ChildBearerEnemy

    // What hangs from above. The game's code names those that stand on the ground
    kWalkerAbove = 7,         // AimedShooterEnemy
    kMarcherAbove = 9,        // AimedShooterEnemy
    kTurretAbove = 20,        // PatternShooterEnemy
    kStrongTurretAbove = 33,  // PatternShooterEnemy
    kHopperAbove = 22,        // TerrainAimedShooter
    kJumperAbove = 24,        // TerrainRandomShooter
    kCannonAbove = 26,        // TerrainCannonEnemy
    kArmAbove = 41,           // DualStateSolidEnemy
    kStrongArmAbove = 43,     // DualStateSolidEnemy
    kArchAbove = 57,          // BreakablePart
    kVentAbove = 30,          // EffectBurstEnemy: with an item's flag its dust is red
    kLidAbove = 36,           // SpawnerEnemyB: enemies a time, frames between them
    kLauncherAbove = 65,      // WaveLauncherEnemy; 64 and 66: on walls, to its left and to its right

    // What is in the way
    kHatch = 12,          // SpawnerEnemyA: enemies a time, frames between them
    kDebris = 15,         // DebrisThrowerEnemy: rocks, the height of the swarm
    kSolidPart = 18,      // SolidPartEnemy
    kGate = 19,           // RenderPassObject: its length
    kChildLauncher = 32,  // ChildLauncherEnemy
    kGunship = 35,        // ShooterCarrierEnemy: speed up or down, guns above, guns below: a digit each
    kBlocks = 38,         // SolidBlockObject: where in the field they slide in
    kHorizon = 39,        // CurvedStripObject: 0, half of where it has left the field, frames that it fades away

    // Large enemies
    kSegmentEnemy = 16,  // SegmentLargeEnemy
    kSummoner = 17,      // SummonerLargeEnemy
    kAssembly = 49,      // AssemblyLargeEnemy
    kScriptTarget = 50,  // StageScriptTarget

    // Items and points
    kSpareItem = 51,  // DropItem: for who has taken fewer than that
    kExtraLife = 70,  // DropItem: how many in one
    kBonus = 40,      // BonusScoreObject: tenths of the points, height of the place
};
