#include "guest/sound/sound_numbers.h"
#include "sample/sound_writer.h"
#include "sample/synthesizer.h"

#include <algorithm>
#include <cmath>

namespace {

// Only a few sounds of each player are heard at once, so that a fight stays clear.
enum Player : u32 { kMusic, kSignalPlayer, kFightPlayer };
const std::vector<u8> kLimits{1, 2, 4};

// In a full fight a sound gives way to its own kind and to later ones.
enum Kind : u8 { kHits, kMachines, kShots, kBlasts, kSignals };

struct Effect {
    u32 number;
    Kind kind;
    std::vector<Note> notes;
};

const Effect kEffects[] = {
    {kSoundMove, kSignals, {{kTriangle, 0, 0.06, 880, 880}}},
    {kSoundConfirm, kSignals, {{kTriangle, 0, 0.1, 660, 660}, {kTriangle, 0.07, 0.25, 990, 990}}},
    {kSoundStart, kSignals, {{kReed, 0, 0.15, 523, 523}, {kReed, 0.1, 0.15, 659, 659}, {kReed, 0.2, 0.5, 1047, 1047}}},
    {kSoundPause, kSignals, {{kTriangle, 0, 0.12, 784, 784}, {kTriangle, 0.1, 0.25, 523, 523}}},
    {kSoundRefused, kSignals, {{kReed, 0, 0.16, 196, 165}}},
    {kSoundTitle, kSignals,
     {{kSine, 0, 0.9, 523, 523, 0.6}, {kSine, 0.08, 0.9, 784, 784, 0.6}, {kSine, 0.16, 1, 1319, 1319, 0.6}}},

    {kSoundGaugeItem, kSignals, {{kSine, 0, 0.1, 988, 988}, {kSine, 0.06, 0.25, 1319, 1319}}},
    {kSoundChainBonus, kSignals,
     {{kSine, 0, 0.1, 1175, 1175}, {kSine, 0.05, 0.1, 1480, 1480}, {kSine, 0.1, 0.3, 1760, 1760}}},
    {kSoundScreenWeapon, kBlasts, {{kNoise, 0, 1.2, 9000, 200}, {kSine, 0, 1, 300, 40}}},
    {kSoundGaugeUsed, kSignals, {{kTriangle, 0, 0.35, 330, 1320, 1, 0.01, 2}}},
    {kSoundExtraLife, kSignals,
     {{kTriangle, 0, 0.2, 784, 784}, {kTriangle, 0.12, 0.2, 1047, 1047}, {kTriangle, 0.24, 0.2, 1319, 1319},
      {kTriangle, 0.36, 0.6, 1568, 1568}}},

    {kSoundShot, kShots, {{kTriangle, 0, 0.09, 1900, 500, 0.5}}},
    {kSoundMissile, kShots, {{kNoise, 0, 0.3, 900, 5000, 0.5, 0.03, 3}}},
    {kSoundLaser, kShots, {{kReed, 0, 0.22, 1400, 350, 0.5, 0.004, 3}}},
    {kSoundBackShot, kShots, {{kTriangle, 0, 0.09, 1300, 420, 0.5}}},
    {kSoundWideLaser, kShots, {{kReed, 0, 0.3, 900, 180, 0.5, 0.004, 3}, {kSine, 0, 0.3, 450, 90, 0.5}}},

    {kSoundBonusScore, kSignals, {{kSine, 0, 0.12, 1568, 1568}, {kSine, 0.08, 0.3, 2093, 2093}}},
    {kSoundScrollStart, kSignals, {{kSine, 0, 0.8, 110, 330, 1, 0.2, 1}}},
    {kSoundHit, kHits, {{kNoise, 0, 0.07, 6000, 2500, 0.5}, {kTriangle, 0, 0.05, 420, 240, 0.5}}},
    {kSoundBlocked, kHits, {{kSine, 0, 0.12, 2637, 2637, 0.4}, {kSine, 0, 0.1, 3951, 3951, 0.2}}},
    {kSoundShieldHit, kHits, {{kSine, 0, 0.25, 880, 587, 0.7}, {kNoise, 0, 0.1, 5000, 1500, 0.3}}},
    {kSoundPlayerLost, kBlasts, {{kNoise, 0, 1.2, 7000, 150}, {kReed, 0, 0.9, 440, 55, 0.6, 0.004, 3}}},

    {kSoundExplosion, kBlasts, {{kNoise, 0, 0.5, 5000, 250}, {kSine, 0, 0.3, 160, 45}}},
    {kSoundCrackle, kBlasts, {{kNoise, 0, 0.25, 3000, 400, 0.8}}},
    {kSoundLargeExplosion, kBlasts, {{kNoise, 0, 1.5, 4500, 120}, {kSine, 0, 0.9, 130, 30}}},
    {kSoundFinalExplosion, kBlasts,
     {{kNoise, 0, 2.5, 6000, 80}, {kSine, 0, 1.6, 160, 28}, {kNoise, 0.4, 1.8, 2500, 90, 0.7}}},
    {kSoundAfterglow, kBlasts, {{kSine, 0, 1.5, 220, 110, 1, 0.3, 2}, {kSine, 0, 1.5, 331, 165, 0.6, 0.3, 2}}},
    {kSoundEruption, kMachines, {{kNoise, 0, 1.2, 250, 900, 1, 0.1, 2}}},
    {kSoundTextFlight, kMachines, {{kNoise, 0, 0.9, 1500, 9000, 0.5, 0.3, 2}}},
    {kSoundVolley, kMachines, {{kReed, 0, 0.3, 330, 110, 0.7, 0.004, 3}, {kNoise, 0, 0.2, 2200, 700, 0.5}}},
    {kSoundTileGrows, kMachines, {{kSine, 0, 0.14, 240, 420, 0.6, 0.02}}},
    {kSoundTileBreaks, kMachines, {{kNoise, 0, 0.16, 2600, 700, 0.6}}},
    {kSoundBlockLands, kMachines, {{kSine, 0, 0.35, 110, 40}, {kNoise, 0, 0.15, 1200, 300, 0.6}}},

    {kSoundBeam, kMachines, {{kReed, 0, 1.4, 90, 220, 0.8, 0.02, 1}, {kNoise, 0, 1.2, 3500, 9000, 0.4, 0.02, 1}}},
    {kSoundThrust, kMachines, {{kNoise, 0, 1.6, 500, 5000, 0.9, 0.2, 1.5}}},
    {kSoundPassingBy, kMachines, {{kNoise, 0, 2, 2500, 300, 0.7, 0.5, 2}, {kSine, 0, 2, 160, 70, 0.5, 0.5, 2}}},
    {kSoundRecovered, kMachines,
     {{kTriangle, 0, 0.9, 110, 440, 1, 0.05, 1}, {kTriangle, 0.1, 0.9, 165, 660, 0.6, 0.05, 1}}},
    {kSoundLaunch, kMachines, {{kNoise, 0, 0.35, 800, 4200, 0.6, 0.02, 3}}},

    {kSoundPartLost, kBlasts, {{kNoise, 0, 0.9, 3800, 160}, {kSine, 0, 0.6, 200, 40}}},
    {kSoundEnemyLost, kBlasts, {{kNoise, 0, 0.35, 6500, 400, 0.8}, {kTriangle, 0, 0.2, 330, 80, 0.7}}},
    {kSoundShooterLost, kBlasts, {{kNoise, 0, 0.45, 5200, 300, 0.8}, {kTriangle, 0, 0.25, 260, 60, 0.7}}},
    {kSoundSolidLost, kBlasts, {{kNoise, 0, 0.6, 4200, 220, 0.9}, {kTriangle, 0, 0.35, 200, 45, 0.8}}},

    {kSoundSpeedUp, kSignals, {{kReed, 0, 0.4, 440, 880, 1, 0.02, 2}}},
    {kSoundMissilesOn, kSignals, {{kReed, 0, 0.12, 440, 440}, {kReed, 0.12, 0.35, 554, 554}}},
    {kSoundSpreadOn, kSignals, {{kReed, 0, 0.12, 440, 440}, {kReed, 0.12, 0.35, 659, 659}}},
    {kSoundBeamOn, kSignals, {{kReed, 0, 0.12, 494, 494}, {kReed, 0.12, 0.35, 740, 740}}},
    {kSoundOptionOn, kSignals, {{kReed, 0, 0.12, 554, 554}, {kReed, 0.12, 0.35, 880, 880}}},
    {kSoundFrontShieldOn, kSignals,
     {{kSine, 0, 0.6, 440, 440, 0.6}, {kSine, 0.06, 0.6, 659, 659, 0.6}, {kSine, 0.12, 0.6, 880, 880, 0.6}}},
    {kSoundBodyShieldOn, kSignals,
     {{kSine, 0, 0.6, 554, 554, 0.6}, {kSine, 0.06, 0.6, 831, 831, 0.6}, {kSine, 0.12, 0.6, 1109, 1109, 0.6}}},
    {kSoundShieldDown, kSignals, {{kSine, 0, 0.7, 1200, 150, 1, 0.01, 2}}},
    {kSoundScrollAlarm, kSignals,
     {{kTriangle, 0, 0.22, 740, 740, 1, 0.01, 1}, {kTriangle, 0.24, 0.22, 587, 587, 1, 0.01, 1}}},
};
constexpr u32 kFirstEffect = kSoundMove, kLastEffect = kSoundScrollAlarm;

// The noises of the game's many machines: a low tone, different for each number.
Effect machine(u32 number) {
    f32 hz = 90 * std::exp2(f32(number * 5 % 12) / 12);
    return {number, kMachines, {{kReed, 0, 0.35, hz, 1.5f * hz, 0.8, 0.05, 3}, {kNoise, 0, 0.2, 8 * hz, 4 * hz, 0.4}}};
}

WaveEffect make_effect(const Effect& effect) {
    constexpr f32 kLevel = 0.42;  // half the power goes to each side
    f32 end = 0;
    for (const Note& note : effect.notes) end = std::max(end, note.start + note.length);
    Track track(u32(end * kRate) + 1);
    for (const Note& note : effect.notes) track.add(note);
    return {{{samples(track.left, kLevel)}}};
}

}  // namespace

// The game asks for music by the first sounds and for effects by the sounds of their own numbers.
void make_sounds(GameFiles& files) {
    std::vector<std::string> streams = make_music(files);
    std::vector<ListedSound> sounds;
    for (u32 i = 0; i < kFirstEffect; ++i) sounds.push_back({ArchiveSound::kStream, i % u32(streams.size())});
    std::vector<WaveEffect> effects;
    for (u32 i = kFirstEffect; i <= kLastEffect; ++i) {
        auto listed = std::ranges::find(kEffects, i, &Effect::number);
        Effect effect = listed == std::end(kEffects) ? machine(i) : *listed;
        Player player = effect.kind == kSignals ? kSignalPlayer : kFightPlayer;
        sounds.push_back({ArchiveSound::kWave, u32(streams.size()), u32(effects.size()), 127, player, effect.kind});
        effects.push_back(make_effect(effect));
    }
    files.add(2, "sound/sounds.bin", make_sound_archive(sounds, streams, make_waves(effects), kLimits));
}
