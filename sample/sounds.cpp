#include "guest/sound/sound_numbers.h"
#include "runtime/core/files.h"
#include "sample/files.h"
#include "sample/sound_writer.h"
#include "sample/synthesizer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

namespace {

// Each kind has a player of its own, so a rattling gun takes no place from a blast. In a full one the oldest ends.
enum Kind : u32 { kMusic, kSignal, kShot, kHit, kBurst, kBlast, kMachine };
const std::vector<u8> kLimits{1, 4, 3, 3, 4, 4, 6};

// What comes back from the walls: from the right first, then from the left.
struct Room {
    f32 seconds, volume;
};
constexpr Room kRooms[] = {{}, {0.13, 0.25}, {}, {}, {0.031, 0.3}, {0.047, 0.4}, {0.037, 0.25}};

using Tones = std::vector<Tone>;

struct Effect {
    u32 number;
    Kind kind;
    u8 volume;  // 127 is full
    Tones tones;
    bool varies = false;  // sounds a little higher or deeper each time
};

Tones join(std::initializer_list<Tones> parts) {
    Tones all;
    for (const Tones& part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
}

// A crack, the body with a thump of this pitch, and a tail of falling pieces.
Tones blast(f32 length, f32 hz, f32 start = 0, f32 volume = 1) {
    return {{kNoise, start, 0.05, 32000, 12000, 0.9f * volume, 0.001, 4},
            {kNoise, start, 0.6f * length, 9000, 400, 0.7f * volume, 0.002, 4},
            {kSine, start, 0.5f * length, 3 * hz, 0.5f * hz, 0.9f * volume, 0.002, 3},
            {kNoise, start + 0.02f, length, 1500, 120, 0.6f * volume, 0.02, 4},
            {kCrackle, start + 0.04f, length, 20000, 8000, 0.9f * volume, 0.02, 3}};
}

// Bells, one after the other. All signals keep to D, G and A: plain fifths, at home in the keys of all music.
constexpr f32 kG3 = 196, kD4 = 293.66, kG4 = 392, kA4 = 440, kD5 = 587.33, kG5 = 783.99, kA5 = 880, kD6 = 1174.66,
              kA6 = 1760, kD7 = 2349.32;
Tones bells(std::initializer_list<f32> pitches, f32 step, f32 length) {
    Tones tones;
    f32 start = 0, pan = pitches.size() > 1 ? -0.3 : 0;
    for (f32 hz : pitches) {
        tones.push_back({kSine, start, length, hz, hz, 0.5, 0.002, 4, pan});
        tones.push_back({kSine, start, 0.6f * length, 2 * hz, 2 * hz, 0.2, 0.002, 5, pan});
        tones.push_back({kSine, start, 0.05, 5.4f * hz, 5.4f * hz, 0.12, 0.001, 4, pan});
        start += step, pan = -pan;
    }
    return tones;
}

// Horns: what the ship takes on.
Tones horns(std::initializer_list<f32> pitches, f32 step, f32 length) {
    Tones tones;
    f32 start = 0;
    for (f32 hz : pitches) {
        tones.push_back({kReed, start, length, hz, hz, 0.5, 0.008, 3});
        tones.push_back({kSaw, start, length, 0.996f * hz, 0.996f * hz, 0.14, 0.012, 5, -0.8});
        tones.push_back({kSaw, start, length, 1.004f * hz, 1.004f * hz, 0.14, 0.012, 5, 0.8});
        start += step;
    }
    return tones;
}

// Struck metal: tones that don't fit together.
Tones clank(f32 hz, f32 length, f32 start = 0, f32 volume = 1) {
    return {{kSine, start, length, hz, hz, 0.5f * volume, 0.001, 5},
            {kSine, start, 0.8f * length, 2.76f * hz, 2.74f * hz, 0.4f * volume, 0.001, 5, -0.4},
            {kSine, start, 0.6f * length, 5.4f * hz, 5.4f * hz, 0.25f * volume, 0.001, 5, 0.4},
            {kNoise, start, 0.03, 24000, 9000, 0.7f * volume, 0.001, 4}};
}

// A motor that changes its speed.
Tones motor(f32 length, f32 from, f32 to, f32 attack = 0.05) {
    return {{kSaw, 0, length, from, to, 0.4, attack, 1.5, -0.5},
            {kSaw, 0, length, 1.01f * from, 1.01f * to, 0.4, attack, 1.5, 0.5},
            {kSine, 0, length, 0.5f * from, 0.5f * to, 0.6, attack, 1.5},
            {kNoise, 0, length, 16 * from, 16 * to, 0.4, attack, 1.5}};
}

constexpr bool kVaries = true;

// Names for what only the sample starts, by its lists of sounds.
constexpr u32 kThunder = 41, kGateCloses = 47;

// A tone: its waveform, start, length, from and to which pitch, volume, attack, decay, pan.
const Effect kEffects[] = {
    // Menus
    {kSoundMove, kSignal, 54, bells({kD6}, 0, 0.09)},
    {kSoundConfirm, kSignal, 51, bells({kD5, kA5}, 0.06, 0.3)},
    {kSoundStart, kSignal, 31, join({horns({kD5, kA5, kD6}, 0.09, 0.4), bells({kD5, kA5, kD6}, 0.09, 0.6)})},
    {kSoundPause, kSignal, 58, bells({kA5, kD5}, 0.09, 0.3)},
    {kSoundRefused, kSignal, 101, horns({kG3}, 0, 0.16)},
    {kSoundTitle, kSignal, 34, bells({kG4, kD5, kA5, kD6, kA6}, 0.08, 1.1)},

    // What the player takes and gets
    {kSoundBonusScore, kSignal, 50, bells({kA6, kD7}, 0.06, 0.35)},
    {kSoundScreenWeapon, kBlast, 42,
     join({blast(1.6, 70), {{kSaw, 0, 0.9, 1800, 60, 0.5, 0.002, 3}, {kNoise, 0.05, 1.5, 20000, 3000, 0.7, 0.2, 3}}})},
    {kSoundGaugeUsed, kSignal, 39,
     {{kNoise, 0, 0.35, 4000, 24000, 0.4, 0.1, 1}, {kTriangle, 0, 0.3, kG4, 2 * kG4, 0.5, 0.02, 2}}},
    {kSoundSpeedUp, kSignal, 50,
     {{kSaw, 0, 0.45, kD4, kD5, 0.4, 0.02, 2, -0.5}, {kSaw, 0, 0.45, 1.01f * kD4, 1.01f * kD5, 0.4, 0.02, 2, 0.5},
      {kNoise, 0, 0.5, 3000, 20000, 0.5, 0.1, 2}}},
    {kSoundMissilesOn, kSignal, 88, horns({kD4, kG4}, 0.1, 0.35)},
    {kSoundSpreadOn, kSignal, 67, horns({kG4, kA4, kD5}, 0.07, 0.35)},
    {kSoundBeamOn, kSignal, 74, horns({kD4, kD5}, 0.1, 0.45)},
    {kSoundOptionOn, kSignal, 39, join({horns({kA4, kD5}, 0.1, 0.4), bells({kA5, kD6}, 0.1, 0.5)})},
    {kSoundFrontShieldOn, kSignal, 44, bells({kG4, kD5, kG5}, 0.05, 0.8)},
    {kSoundBodyShieldOn, kSignal, 34, bells({kD5, kA5, kD6, kA6}, 0.05, 0.8)},

    // The ship's weapons: many a second, so they are short and soft
    {kSoundShot, kShot, 28, {{kTriangle, 0, 0.09, 1900, 480, 0.8, 0.002}, {kNoise, 0, 0.02, 32000, 16000, 0.3, 0.001}}},
    {kSoundBackShot, kShot, 30,
     {{kTriangle, 0, 0.08, 1400, 420, 0.8, 0.002}, {kNoise, 0, 0.02, 24000, 12000, 0.2, 0.001}}},
    {kSoundMissile, kShot, 23, {{kNoise, 0, 0.3, 2000, 14000, 0.6, 0.02, 3}, {kSine, 0, 0.12, 260, 90, 0.5}}},
    {kSoundLaser, kShot, 26, {{kSaw, 0, 0.2, 2400, 300, 0.35, 0.002, 4}, {kSine, 0, 0.22, 1200, 300, 0.5, 0.002, 3}}},
    {kSoundWideLaser, kShot, 27,
     {{kSaw, 0, 0.28, 1500, 160, 0.4, 0.002, 4}, {kSaw, 0, 0.28, 1520, 158, 0.3, 0.002, 4},
      {kSine, 0, 0.3, 450, 80, 0.7, 0.002, 3}}},

    // Hits, up to ten a second: a tick that is heard above the music, and a knock below it
    {kSoundHit, kHit, 41,
     {{kNoise, 0, 0.07, 20000, 7000, 0.8, 0.001, 5}, {kTriangle, 0, 0.09, 700, 230, 1, 0.001, 4},
      {kSine, 0, 0.05, 2100, 1700, 0.3, 0.001, 4}}, kVaries},
    {kSoundTargetHit, kHit, 42,
     {{kNoise, 0, 0.07, 16000, 5000, 0.8, 0.001, 5}, {kTriangle, 0, 0.1, 520, 170, 1, 0.001, 4},
      {kSine, 0, 0.06, 1500, 1300, 0.3, 0.001, 4}}, kVaries},
    {kSoundBlocked, kHit, 40, clank(1150, 0.13)},
    {kSoundShieldHit, kHit, 47,
     join({clank(kD5, 0.3), {{kNoise, 0, 0.15, 20000, 4000, 0.7, 0.001}, {kSine, 0, 0.2, 400, 150, 0.8, 0.002}}})},
    {kSoundShotLost, kHit, 48,
     {{kNoise, 0, 0.09, 14000, 3000, 0.7, 0.001}, {kTriangle, 0, 0.1, 500, 1100, 0.6, 0.002}}},

    // What small enemies leave: the sturdier, the deeper. Explosions come in rows and begin softly, so they roll.
    {kSoundEnemyLost, kBurst, 47, join({blast(0.35, 170), {{kTriangle, 0, 0.14, 900, 180, 0.7, 0.002}}}), kVaries},
    {kSoundShooterLost, kBurst, 47, blast(0.5, 120), kVaries},
    {kSoundSolidLost, kBurst, 44, join({blast(0.75, 90), clank(310, 0.35, 0, 0.7)}), kVaries},
    {kSoundExplosion, kBurst, 34,
     {{kNoise, 0, 0.6, 6000, 400, 0.9, 0.006, 3}, {kSine, 0, 0.5, 170, 45, 0.8, 0.006, 3},
      {kNoise, 0, 0.15, 24000, 9000, 0.35, 0.006, 4}, {kCrackle, 0, 0.7, 20000, 8000, 0.9, 0.006, 3}}, kVaries},
    {kSoundCrackle, kBurst, 50,
     {{kCrackle, 0, 0.3, 24000, 6000, 1.5, 0.002, 3}, {kNoise, 0, 0.25, 6000, 500, 0.8}}, kVaries},
    {kSoundDebris, kBurst, 55,
     join({clank(420, 0.3), {{kCrackle, 0, 0.5, 20000, 3000, 1.5}, {kNoise, 0, 0.3, 5000, 400}}}), kVaries},
    {kSoundTileBreaks, kBurst, 50,
     {{kNoise, 0, 0.04, 28000, 12000, 0.8, 0.001}, {kCrackle, 0, 0.25, 16000, 4000, 1.5},
      {kNoise, 0, 0.12, 3500, 700}}, kVaries},

    // Large ones
    {kSoundPlayerLost, kBlast, 49,
     join({blast(1.5, 80), {{kSaw, 0, 0.9, 880, 55, 0.5, 0.004, 3}, {kNoise, 0.1, 1.2, 16000, 1500, 0.5, 0.05, 4}}})},
    {kSoundPartLost, kBlast, 47, join({blast(1.1, 75), clank(190, 0.6, 0.02, 0.8)})},
    {kSoundWormLost, kBlast, 49, join({blast(1, 85), {{kSaw, 0, 0.8, 420, 60, 0.5, 0.01, 2}}})},
    {kSoundLargeExplosion, kBlast, 49, join({blast(1.7, 60), blast(1.2, 80, 0.13, 0.5)})},
    {kSoundTargetLost, kBlast, 55, join({blast(2, 60), blast(1.4, 90, 0.18, 0.6)})},
    {kSoundCoreBursts, kBlast, 52, join({blast(2.6, 50), blast(1.6, 80, 0.2, 0.6), blast(1.6, 65, 0.5, 0.6)})},
    {kSoundFallsApart, kBlast, 59,
     join({blast(1.5, 70), blast(1.5, 90, 0.3, 0.7), blast(1.5, 60, 0.7, 0.8), blast(2.2, 45, 1.2)})},
    {kSoundFinalExplosion, kBlast, 49,
     join({blast(3, 45), blast(2, 70, 0.25, 0.6), {{kSine, 0, 2.8, 90, 24, 0.8, 0.01, 2}}})},
    {kSoundAfterglow, kBlast, 33,
     {{kSine, 0, 2, kG4, kG3, 0.5, 0.3, 2, -0.4}, {kSine, 0, 2, kD5, kD4, 0.4, 0.3, 2, 0.4},
      {kNoise, 0, 2, 20000, 2000, 0.3, 0.3, 3}}},
    {kThunder, kBlast, 25,
     {{kNoise, 0, 0.12, 32000, 8000, 0.8, 0.002, 3}, {kNoise, 0.05, 2.4, 900, 90, 1.6, 0.04, 3},
      {kNoise, 0.5, 1.8, 500, 70, 1.4, 0.2, 2}, {kCrackle, 0, 0.7, 12000, 2000, 1.2, 0.01, 3}}},

    // What the land and its machines do
    {kSoundEruption, kMachine, 34,
     {{kNoise, 0, 1.4, 300, 1300, 1.4, 0.08, 2}, {kCrackle, 0.1, 1.3, 6000, 16000, 1.2, 0.2, 2},
      {kSine, 0, 0.9, 70, 45, 0.8, 0.05, 2}}},
    {kSoundTileGrows, kMachine, 20,
     {{kTriangle, 0, 0.12, 260, 520, 0.8, 0.01, 3}, {kCrackle, 0, 0.1, 9000, 18000, 0.8}}},
    {kSoundBlocksMove, kMachine, 47,
     join({motor(0.9, 50, 75),
           {{kCrackle, 0, 0.9, 5000, 9000, 1.2, 0.05, 1}, {kNoise, 0.75, 0.2, 2500, 300, 1, 0.003}}})},
    {kSoundBlockLands, kMachine, 43,
     {{kSine, 0, 0.4, 150, 38, 1.3, 0.002, 4}, {kNoise, 0, 0.2, 5000, 300, 1, 0.002},
      {kCrackle, 0.03, 0.4, 12000, 3000, 1.3}}},
    {kGateCloses, kMachine, 43, join({motor(0.6, 90, 130), clank(150, 0.6, 0.5, 1.2)})},
    {kSoundTextFlight, kMachine, 41,
     {{kNoise, 0, 0.9, 3000, 24000, 0.6, 0.3, 1, -0.8}, {kNoise, 0.4, 1.2, 20000, 2500, 0.6, 0.3, 2, 0.8},
      {kCrackle, 0, 1.5, 8000, 20000, 1, 0.1, 1}}},
    {kSoundScrollStart, kMachine, 43, join({motor(1.6, 55, 220, 0.3), {{kNoise, 0.1, 1.7, 800, 14000, 0.8, 0.8, 1}}})},
    {kSoundScrollStops, kMachine, 45, join({motor(0.9, 165, 45), clank(110, 0.6, 0.6)})},

    // What enemies do
    {kSoundEmerge, kMachine, 32,
     {{kNoise, 0, 0.6, 500, 3500, 1.2, 0.05, 2}, {kCrackle, 0, 0.7, 6000, 14000, 1.4, 0.05, 2}}},
    {kSoundBreaksOut, kMachine, 52, blast(0.7, 110)},
    {kSoundTargetBursts, kMachine, 53, join({blast(0.6, 130), clank(260, 0.4)})},
    {kSoundWormFlies, kMachine, 52,
     {{kSaw, 0, 0.9, 90, 210, 0.5, 0.1, 2, -0.6}, {kSaw, 0, 0.9, 93, 222, 0.5, 0.1, 2, 0.6}}},
    {kSoundDash, kMachine, 37, {{kNoise, 0, 0.4, 18000, 1500, 0.9, 0.01, 3}, {kSaw, 0, 0.35, 160, 520, 0.4, 0.01, 3}}},
    {kSoundHomingAppears, kMachine, 51,
     {{kTriangle, 0, 0.12, 1400, 900, 0.6}, {kTriangle, 0.12, 0.12, 1400, 900, 0.6},
      {kTriangle, 0.24, 0.2, 1400, 900, 0.6}}},
    {kSoundLaunch, kMachine, 36, {{kNoise, 0, 0.5, 1500, 16000, 0.9, 0.01, 3}, {kSine, 0, 0.2, 220, 70, 0.9, 0.002}}},
    {kSoundChildLaunched, kMachine, 46,
     {{kNoise, 0, 0.25, 9000, 1800, 0.7, 0.003}, {kTriangle, 0, 0.3, 200, 600, 0.8, 0.005, 3}}},
    {kSoundTargetStops, kMachine, 41, join({motor(0.6, 140, 60), clank(230, 0.4, 0.4, 0.7)})},
    {kSoundTargetFades, kMachine, 32,
     {{kSine, 0, 1.2, kD6, kD5, 0.5, 0.05, 3, -0.5}, {kSine, 0, 1.2, kA6, kA5, 0.4, 0.05, 3, 0.5}}},
    {kSoundShieldDown, kMachine, 44,
     {{kSaw, 0, 0.7, 1400, 90, 0.35, 0.005, 2}, {kSine, 0, 0.8, 1200, 75, 0.6, 0.005, 2},
      {kCrackle, 0, 0.6, 24000, 6000, 1.2}}},

    // Large enemies: the one with arms
    {kSoundCoreOpens, kMachine, 41, join({motor(0.7, 80, 160), clank(330, 0.35, 0, 0.6)})},
    {kSoundPodComes, kMachine, 30,
     {{kSine, 0, 0.16, 180, 620, 0.9, 0.004, 3}, {kNoise, 0, 0.05, 12000, 4000, 0.5, 0.001}}},
    {kSoundArmPulledIn, kMachine, 45, join({motor(0.8, 60, 110), {{kCrackle, 0, 0.8, 9000, 14000, 1, 0.05, 1}}})},
    {kSoundArmDarts, kMachine, 40,
     {{kNoise, 0, 0.45, 20000, 1200, 1, 0.01, 3}, {kSaw, 0, 0.4, 240, 60, 0.5, 0.005, 3}}},
    {kSoundArmDigsIn, kMachine, 55,
     join({clank(170, 0.5), {{kCrackle, 0, 0.7, 14000, 5000, 1.5, 0.005, 2}, {kSine, 0, 0.3, 140, 50, 1, 0.002}}})},
    {kSoundArmStrikes, kMachine, 54, join({blast(0.8, 80), clank(140, 0.6)})},

    // the one that summons
    {kSoundMosaic, kMachine, 47,
     {{kTriangle, 0, 0.9, 2400, 300, 0.4, 0.01, 2, -0.6}, {kTriangle, 0.06, 0.9, 1800, 225, 0.4, 0.01, 2, 0.6},
      {kCrackle, 0, 1, 3000, 24000, 1.2, 0.05, 1}}},
    {kSoundRoar, kMachine, 45,
     {{kSaw, 0, 1.6, 95, 48, 0.7, 0.12, 2, -0.6}, {kSaw, 0, 1.6, 101, 50, 0.7, 0.12, 2, 0.6},
      {kNoise, 0, 1.6, 1800, 500, 1.2, 0.15, 2}, {kCrackle, 0, 1.5, 5000, 2500, 1.5, 0.15, 2}}},
    {kSoundCoreGlows, kMachine, 40,
     {{kSaw, 0, 1, 110, 440, 0.3, 0.5, 0.5, -0.4}, {kSine, 0, 1, 220, 880, 0.6, 0.5, 0.5},
      {kNoise, 0, 1, 3000, 24000, 0.4, 0.6, 0.5}}},
    {kSoundCoreFires, kMachine, 49,
     {{kSaw, 0, 0.12, 1100, 240, 0.5, 0.002, 4}, {kSine, 0, 0.12, 500, 110, 0.8, 0.002}}},
    {kSoundSummons, kMachine, 41,
     {{kSaw, 0, 0.5, 130, 520, 0.4, 0.02, 2}, {kNoise, 0, 0.5, 24000, 6000, 0.6, 0.005, 3}}},
    {kSoundCoreBounces, kMachine, 38,
     {{kSine, 0, 0.4, 210, 45, 1.3, 0.002, 4}, {kNoise, 0, 0.12, 9000, 900, 0.9, 0.001}}},

    // the one of many parts, and the last one
    {kSoundVolley, kMachine, 43,
     {{kNoise, 0, 0.4, 14000, 2500, 0.8, 0.002, 4}, {kSaw, 0, 0.3, 420, 110, 0.5, 0.003, 3},
      {kSine, 0, 0.25, 200, 60, 0.9, 0.002}}},
    {kSoundBeam, kMachine, 38,
     {{kSaw, 0, 1.4, 110, 220, 0.5, 0.01, 1, -0.7}, {kSaw, 0, 1.4, 111.5, 223, 0.5, 0.01, 1, 0.7},
      {kNoise, 0, 1.3, 24000, 12000, 0.35, 0.005, 1.5}, {kSine, 0, 0.5, 160, 45, 1, 0.002, 3}}},
    {kSoundThrust, kMachine, 34,
     {{kNoise, 0, 1.8, 900, 12000, 1.2, 0.15, 1.5}, {kNoise, 0, 1.6, 250, 120, 1.5, 0.05, 2}}},
    {kSoundPassingBy, kMachine, 36,
     {{kNoise, 0, 1.2, 1500, 12000, 0.9, 0.7, 0, -0.9}, {kNoise, 0.7, 1.4, 12000, 600, 1, 0.2, 2, 0.9},
      {kSaw, 0, 2, 130, 70, 0.4, 0.6, 1}}},
    {kSoundRecovered, kMachine, 46, join({motor(1.1, 73.4, 293.7), clank(587, 0.5, 0.9, 0.8)})},
    {kSoundColumnPushed, kMachine, 49,
     join({motor(1, 45, 60), {{kCrackle, 0, 1.2, 7000, 4000, 1.5, 0.05, 1}, {kSine, 0, 0.4, 120, 40, 1, 0.002}}})},
    {kSoundColumnScrolls, kMachine, 43, motor(1.2, 60, 90, 0.15)},
};
constexpr u32 kFirstEffect = kSoundMove, kLastEffect = kSoundScrollAlarm;

// Little tunes, played on instruments of their own.
enum : u32 { kBell, kPipe };
constexpr u8 kBellKey = 86, kPipeKey = 69;

struct Tune {
    u32 number;
    u8 volume;
    ScoreWriter score;
};

const Tune kTunes[] = {
    {kSoundGaugeItem, 29, ScoreWriter().tempo(150).notes("A5 D6", 6).notes("A5 D6", 6, 48)},
    {kSoundChainBonus, 27, ScoreWriter().tempo(150).notes("D6 G6 A6 D7", 5)},
    {kSoundExtraLife, 30,
     ScoreWriter()
         .tempo(150)
         .track(1, ScoreWriter()
                       .instrument(kPipe)
                       .set(Command::kVibratoDepth, 40)
                       .set(Command::kVibratoDelay, 40)
                       .notes("D5 G5 A5", 11)
                       .notes("D6", 72))
         .notes("D5 G5 A5 D6 G6 A6", 11)
         .notes("D7", 11)},
    {kSoundScrollAlarm, 76,
     ScoreWriter()
         .tempo(150)
         .track(1, ScoreWriter().instrument(kPipe).set(Command::kPan, 84).loop(2, ScoreWriter().notes("D5 A4", 26)))
         .instrument(kPipe)
         .set(Command::kPan, 44)
         .loop(2, ScoreWriter().notes("D6 A5", 26))},
};

// For the numbers that nothing starts. The settings play them.
const Effect kSpare{0, kSignal, 60, bells({kD5}, 0, 0.25)};

void add_echoes(Tape& tape, const Room& room) {
    u32 near = u32(room.seconds * kRate), far = near * 7 / 5;
    for (u32 i = 0; i + far < tape.left.size(); ++i) {
        tape.right[i + near] += room.volume * tape.left[i];
        tape.left[i + far] += room.volume * tape.right[i];
    }
}

// Noise comes from all around: it differs from side to side. Loud sums are bent, which makes blasts dense.
WaveEffect make_effect(const Effect& effect) {
    constexpr f32 kEchoes = 3, kLevel = 0.95;
    const Room& room = kRooms[effect.kind];
    f32 end = 0;
    for (const Tone& tone : effect.tones) end = std::max(end, tone.start + tone.length);
    Tape tape(u32((end + kEchoes * room.seconds) * kRate) + 1);
    u32 seed = 0;
    for (Tone tone : effect.tones) {
        bool around = tone.pan == 0 && (tone.waveform == kNoise || tone.waveform == kCrackle);
        for (f32 pan : around ? std::vector<f32>{-0.6, 0.6} : std::vector<f32>{tone.pan}) {
            tone.pan = pan;
            tone.seed = ++seed;
            tape.add(tone);
        }
    }
    add_echoes(tape, room);
    for (std::vector<f32>* side : {&tape.left, &tape.right})
        for (f32& value : *side) value = std::tanh(value);
    return {{{samples(tape.left, kLevel), samples(tape.right, kLevel)}}};
}

WaveEffect make_bell() {
    WaveEffect bell = make_effect({0, kSignal, 127, bells({kD6}, 0, 0.7)});
    bell.key = kBellKey;
    return bell;
}

// A reed that sounds as long as it is blown.
WaveEffect make_pipe() {
    constexpr u32 kLength = 64, kRounds = 8;
    constexpr f32 kOvertones[] = {0.5, 0.3, 0.25, 0.15, 0.12, 0.1, 0.06};
    std::vector<f32> wave(kLength * kRounds);
    for (u32 i = 0; i < wave.size(); ++i)
        for (u32 number = 1; f32 loudness : kOvertones)
            wave[i] += loudness * std::sin(2 * std::numbers::pi_v<f32> * f32(i * number++) / kLength);
    WaveEffect pipe{{{samples(wave, 0.4)}, Wave::kBits16, u32(std::lrint(kA4 * kLength)), kLength}};
    pipe.envelope = {124, 110, 90, 120};
    pipe.key = kPipeKey;
    return pipe;
}

}  // namespace

// The game asks for music by the first sounds and for effects by the sounds of their own numbers.
void make_sounds(GameFiles& files, const std::string& music) {
    std::vector<std::string> streams;
    std::istringstream names(read_host_file(music + "/names"));
    for (std::string name; names >> name;) {
        std::string stream = read_host_file(music + "/" + name);
        streams.push_back("sound/" + name);
        files.add(2, streams.back(), text_bytes(stream));
    }
    const u32 waves_file = u32(streams.size()), scores_file = waves_file + 1;
    std::vector<ListedSound> sounds;
    for (u32 i = 0; i < kFirstEffect; ++i) sounds.push_back({ArchiveSound::kStream, i % u32(streams.size())});

    // What varies is an instrument that plays a single note.
    std::vector<InstrumentParts> instruments{{{make_bell(), 127, 127, true}}, {{make_pipe()}}};
    std::vector<ScoreWriter> scores;
    auto add_score = [&](const ScoreWriter& score, u8 volume, Kind kind) {
        sounds.push_back({ArchiveSound::kSequence, scores_file, u32(scores.size()), volume, kind});
        scores.push_back(score);
    };
    std::vector<WaveEffect> effects;
    for (u32 i = kFirstEffect; i <= kLastEffect; ++i) {
        if (auto tune = std::ranges::find(kTunes, i, &Tune::number); tune != std::end(kTunes)) {
            add_score(tune->score, tune->volume, kSignal);
            continue;
        }
        auto listed = std::ranges::find(kEffects, i, &Effect::number);
        const Effect& effect = listed == std::end(kEffects) ? kSpare : *listed;
        if (effect.varies) {
            add_score(ScoreWriter().instrument(u32(instruments.size())).vary(Command::kBend, -80, 80).note(60, 0),
                      effect.volume, effect.kind);
            instruments.push_back({{make_effect(effect)}});
        } else {
            sounds.push_back({ArchiveSound::kWave, waves_file, u32(effects.size()), effect.volume, effect.kind});
            effects.push_back(make_effect(effect));
        }
    }
    files.add(2, "sound/sounds.bin",
              make_sound_archive(sounds, streams, make_waves(effects), kLimits, make_scores(scores, instruments)));
}
