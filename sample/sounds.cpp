#include "guest/sound/sound_numbers.h"
#include "sample/sound_writer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <utility>

namespace {

constexpr u32 kRate = 32000;

enum Shape { kSine, kTriangle, kReed, kNoise };

struct Note {
    Shape shape;
    f32 start, length;  // seconds
    f32 from, to;       // Hz; for noise, how often it takes a new value
    f32 volume = 1;
    f32 attack = 0.004, decay = 5;
    f32 pan = 0;  // -1 left, 1 right
};

f32 wave(Shape shape, f32 phase) {
    f32 angle = phase * 2 * std::numbers::pi_v<f32>;
    if (shape == kSine) return std::sin(angle);
    if (shape == kTriangle) return 4 * std::abs(phase - 0.5f) - 1;
    return 0.6f * std::sin(angle) + 0.3f * std::sin(2 * angle) + 0.2f * std::sin(3 * angle);
}

struct Track {
    std::vector<f32> left, right;

    explicit Track(u32 frames) : left(frames), right(frames) {}

    // What would sound after the track's end is left out.
    void add(const Note& note, u32 later = 0) {
        u32 start = later + u32(note.start * kRate), count = u32(note.length * kRate);
        f32 hz = note.from, slide = std::pow(note.to / note.from, 1 / f32(count));
        f32 phase = 0, noise = 0, next_noise = 0;
        u32 random = 1;
        for (u32 i = 0; i < count && start + i < left.size(); ++i, hz *= slide) {
            phase += hz / kRate;
            if (phase >= 1) {
                phase -= std::floor(phase);
                random = random * 1664525 + 1013904223;
                noise = std::exchange(next_noise, f32(s32(random)) / 0x1p31f);
            }
            f32 value = note.shape == kNoise ? std::lerp(noise, next_noise, phase) : wave(note.shape, phase);
            f32 done = f32(i) / f32(count);
            f32 rise = f32(i) / (note.attack * kRate), fall = (1 - done) / 0.2f;
            value *= note.volume * std::exp(-note.decay * done) * std::min({1.0f, rise, fall});
            left[start + i] += value * std::min(1.0f, 1 - note.pan);
            right[start + i] += value * std::min(1.0f, 1 + note.pan);
        }
    }
};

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

// A part of a piece of music. Each word of the text takes one step: notes that sound together or one after another,
// "." for none, "A3C4*4" for four words "A3C4". The text begins again until the piece ends.
struct Part {
    Note sound;  // from and to are multiples of the written pitch
    enum { kTogether, kInTurn } order;
    f32 echo;  // its volume
    f32 beats_per_step;
    const char* text;
};

struct Piece {
    const char* label;
    f32 beats_per_minute;
    u32 beats;
    std::vector<Part> parts;
};

const Note kKick{kSine, 0, 0.22, 1, 0.3, 0.6, 0.003, 4};
const Note kSnare{kNoise, 0, 0.16, 1, 0.5, 0.22, 0.003, 5};
const Note kHat{kNoise, 0, 0.05, 1, 1, 0.07, 0.003, 5, 0.3};

const Piece kPieces[] = {
    {"stage", 138, 32, {
        {{kReed, 0, 0.26, 1, 1, 0.3, 0.005, 3}, Part::kTogether, 0, 0.5,
         "A2*8 F2*8 C3*8 G2*8 A2*8 F2*8 D3*8 E2*8"},
        {{kTriangle, 0, 0.3, 1, 1, 0.13, 0.005, 4, -0.5}, Part::kInTurn, 0.3, 1,
         "A3C4E4C4*4 A3C4F4C4*4 G3C4E4C4*4 G3B3D4B3*4 A3C4E4C4*4 A3C4F4C4*4 A3D4F4D4*4 G#3B3E4B3*4"},
        {{kReed, 0, 0.5, 1, 1, 0.17, 0.012, 2.5, 0.15}, Part::kTogether, 0.25, 0.5,
         "E5 . . E5 D5 . C5 . A4 . . C5 C5 . D5 . E5 . . G5 E5 . D5 . D5 . . B4 . . G4 . "
         "E5 . . E5 D5 . C5 . A4 . . C5 F5 . E5 . D5 . . F5 E5 . D5 . E5 . . . G#5 . B5 ."},
        {kKick, Part::kTogether, 0, 1, "A3"},
        {kSnare, Part::kTogether, 0, 1, ". A8"},
        {kHat, Part::kTogether, 0, 0.5, ". A9"}}},
    {"calm", 92, 16, {
        {{kSine, 0, 3, 1, 1, 0.12, 0.25, 1}, Part::kTogether, 0, 4, "C3E3G3B3 A2C3E3G3 F2A2C3E3 G2B2D3G3"},
        {{kTriangle, 0, 0.7, 1, 1, 0.1, 0.006, 4, -0.5}, Part::kInTurn, 0.35, 2,
         "C4E4G4B4*2 A3C4E4G4*2 F3A3C4E4*2 G3B3D4G4*2"},
        {{kSine, 0, 1.1, 1, 1, 0.2, 0.008, 4, 0.3}, Part::kTogether, 0.35, 0.5,
         "E5 . . G5 . . B5 . A5 . . G5 . . E5 . F5 . . A5 . . C6 . B5 . A5 . G5 . D5 ."}}},
    {"boss", 156, 32, {
        {{kReed, 0, 0.18, 1, 1, 0.32, 0.004, 3}, Part::kTogether, 0, 0.5,
         "E2 E2 E3 E2*3 E3 D3 E2 E2 E3 E2*3 G2 F#2 C3*8 D3*8 "
         "E2 E2 E3 E2*3 E3 D3 E2 E2 E3 E2*3 G2 F#2 F2*8 B2*8"},
        {{kTriangle, 0, 0.22, 1, 1, 0.14, 0.004, 4, -0.4}, Part::kInTurn, 0.25, 1,
         "E4G4B4G4*8 E4G4C5G4*4 F#4A4D5A4*4 E4G4B4G4*8 F4A4C5A4*4 F#4B4D#5B4*4"},
        {{kReed, 0, 0.7, 1, 1, 0.16, 0.015, 2, 0.2}, Part::kTogether, 0.25, 1,
         "B4 . E5 . F#5 G5 . F#5 E5 . C5 . D5 . A4 . B4 . E5 . G5 B5 . A5 A5 . F5 . F#5 . D#5 ."},
        {kKick, Part::kTogether, 0, 1, "A3"},
        {kSnare, Part::kTogether, 0, 1, ". A8"}}},
};

std::vector<f32> read_pitches(const std::string& word) {
    constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
    std::vector<f32> pitches;
    for (std::size_t i = 0; i + 1 < word.size() && word[i] != '*'; ++i) {
        int step = kSteps[word[i] - 'A'];
        if (word[++i] == '#') ++step, ++i;
        pitches.push_back(440 * std::exp2(f32(step - 9) / 12 + f32(word[i] - '4')));
    }
    return pitches;
}

std::vector<std::vector<f32>> read_steps(const char* text) {
    std::vector<std::vector<f32>> steps;
    std::istringstream in(text);
    for (std::string word; in >> word;) {
        std::size_t star = word.find('*');
        steps.insert(steps.end(), star == word.npos ? 1 : std::stoul(word.substr(star + 1)), read_pitches(word));
    }
    return steps;
}

std::vector<s16> samples(const std::vector<f32>& values, f32 level) {
    std::vector<s16> result;
    for (f32 value : values) result.push_back(s16(std::lrint(std::clamp(level * value, -1.0f, 1.0f) * 32767)));
    return result;
}

WaveEffect make_effect(const Effect& effect) {
    constexpr f32 kLevel = 0.42;  // half the power goes to each side
    f32 end = 0;
    for (const Note& note : effect.notes) end = std::max(end, note.start + note.length);
    Track track(u32(end * kRate) + 1);
    for (const Note& note : effect.notes) track.add(note);
    return {{{samples(track.left, kLevel)}}};
}

// The first notes come once more after the last ones, which still ring: there it goes on from the second beginning.
Bytes make_music(const Piece& piece) {
    constexpr f32 kLevel = 0.4, kEchoDelay = 0.28;
    constexpr u32 kRinging = 3 * kRate / 2;
    f32 beat = 60 / piece.beats_per_minute;
    u32 loop = u32(f32(piece.beats) * beat * kRate);
    Track track(loop + kRinging);
    for (const Part& part : piece.parts) {
        auto steps = read_steps(part.text);
        for (u32 i = 0; f32(i) * part.beats_per_step < f32(piece.beats); ++i) {
            Note note = part.sound;
            note.start = f32(i) * part.beats_per_step * beat;
            const auto& pitches = steps[i % steps.size()];
            for (f32 pitch : pitches) {
                note.from = pitch * part.sound.from;
                note.to = pitch * part.sound.to;
                Note echo = note;
                echo.start += kEchoDelay, echo.volume *= part.echo, echo.pan = -note.pan;
                for (u32 later : {0u, loop}) {
                    track.add(note, later);
                    if (part.echo > 0) track.add(echo, later);
                }
                if (part.order == Part::kInTurn) note.start += part.beats_per_step * beat / f32(pitches.size());
            }
        }
    }
    return make_stream({{samples(track.left, kLevel), samples(track.right, kLevel)}, Wave::kAdpcm, kRate, kRinging});
}

}  // namespace

// The game asks for music by the first sounds and for effects by the sounds of their own numbers.
void make_sounds(GameFiles& files) {
    std::vector<std::string> streams;
    for (const Piece& piece : kPieces) {
        streams.push_back(std::string("sound/") + piece.label + ".stream");
        files.add(2, streams.back(), make_music(piece));
    }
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
