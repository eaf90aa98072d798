/*
 * Names the effect numbers that code hands to SoundInterface::play_sound. They begin at 18,
 * because smaller numbers are taken for music there, and must stay below 128, the count of effect
 * handles. The number also goes to the archive unchanged, so a name must keep its value.
 */
#pragma once

#include "runtime/core/types.h"

// Effects that the game's code starts by number. Stage scripts and data tables start others, up to 127.
enum SoundNumber : u32 {
    kSoundMove = 18,
    kSoundConfirm,
    kSoundStart,
    kSoundPause,
    kSoundRefused,  // also each second of the continue countdown
    kSoundTitle,

    kSoundGaugeItem,
    kSoundChainBonus,
    kSoundScreenWeapon,
    kSoundGaugeUsed,
    kSoundExtraLife,

    kSoundShot,
    kSoundMissile,
    kSoundLaser,
    kSoundBackShot,

    kSoundBonusScore,
    kSoundScrollStart,
    kSoundHit,
    kSoundBlocked,
    kSoundShieldHit,
    kSoundPlayerLost,

    // Counting on from kSoundPlayerLost, 38, would give 39, so the value is written out. A name
    // inserted into a run shifts those after it up to the next written value.
    kSoundExplosion = 40,
    kSoundCrackle = 42,
    kSoundLargeExplosion,
    kSoundFinalExplosion,
    kSoundAfterglow,
    kSoundEruption,
    kSoundTextFlight = 48,
    kSoundTargetBursts,
    kSoundVolley,
    kSoundTileGrows,
    kSoundTileBreaks,
    kSoundDash = 60,

    kSoundMosaic,
    kSoundRoar,
    kSoundBlockLands,
    kSoundCoreGlows,
    kSoundCoreFires,
    kSoundSummons,
    kSoundCoreBounces,
    kSoundFallsApart,

    kSoundChildLaunched = 70,
    kSoundEmerge,
    kSoundBeam = 74,
    kSoundThrust,
    kSoundPassingBy,
    kSoundRecovered,
    kSoundHomingAppears,
    kSoundLaunch,
    kSoundColumnPushed,
    kSoundColumnScrolls,

    kSoundTargetHit = 83,
    kSoundTargetLost,
    kSoundPartLost,
    kSoundWideLaser = 87,
    kSoundShotLost,
    kSoundEnemyLost,
    kSoundShooterLost,
    kSoundSolidLost,
    kSoundBlocksMove = 93,

    // Counts on from kSoundBlocksMove: 94 here, up to 100 for kSoundBodyShieldOn.
    kSoundSpeedUp,
    kSoundMissilesOn,
    kSoundShotsOn,
    kSoundOtherShotsOn,
    kSoundOptionOn,
    kSoundFrontShieldOn,
    kSoundBodyShieldOn,

    kSoundShieldDown = 102,
    kSoundTargetStops = 104,
    kSoundTargetFades,
    kSoundScrollAlarm = 107,
};
