#include "sample/music/orchestra.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr f32 kTurn = 2 * std::numbers::pi_v<f32>;

const Musician kMusicians[] = {
    // Melodies
    {.name = "lead", .volume = 0.24, .width = 0.35, .detune = 9, .wide = 0.3, .attack = 0.008, .decay = 0.4,
     .stays = 0.75, .release = 0.12, .bright = 14, .dark = 8, .closes = 0.3, .vibrato = 16, .room = 0.22, .echo = 0.22},
    {.name = "brass", .volume = 0.34, .detune = 10, .wide = 0.4, .attack = 0.03, .decay = 0.5, .stays = 0.8,
     .release = 0.12, .bright = 12, .dark = 6, .closes = 0.5, .vibrato = 10, .room = 0.25, .echo = 0.12},
    {.name = "flute", .volume = 0.3, .ratio = 1, .bend = 0.9, .detune = 5, .wide = 0.3, .attack = 0.04, .decay = 0.3,
     .stays = 0.85, .release = 0.15, .vibrato = 20, .room = 0.35, .echo = 0.25},
    {.name = "bell", .volume = 0.28, .ratio = 4, .bend = 1.6, .detune = 5, .wide = 0.5, .attack = 0.002, .decay = 0.7,
     .stays = 0, .release = 0.5, .room = 0.35, .echo = 0.25},
    {.name = "second", .volume = 0.13, .width = 0.25, .detune = 8, .wide = 0.5, .attack = 0.01, .decay = 0.4,
     .stays = 0.7, .release = 0.12, .bright = 9, .dark = 6, .closes = 0.3, .vibrato = 12, .pan = 0.35, .room = 0.25,
     .echo = 0.15},

    // Basses
    {.name = "bass", .volume = 0.31, .detune = 4, .attack = 0.003, .decay = 0.25, .stays = 0.55, .release = 0.04,
     .bright = 16, .dark = 4, .closes = 0.07, .room = 0.02},
    {.name = "slap", .volume = 0.29, .ratio = 1, .bend = 2.6, .detune = 2, .attack = 0.002, .decay = 0.3,
     .stays = 0.45, .release = 0.05, .room = 0.03},

    // Chords, held or broken
    {.name = "strings", .low = 57, .volume = 0.085, .detune = 16, .wide = 1, .attack = 0.12, .decay = 1, .stays = 0.9,
     .release = 0.35, .bright = 5, .dark = 7, .closes = 0.6, .room = 0.35},
    {.name = "keys", .low = 57, .volume = 0.16, .ratio = 1, .bend = 1.8, .detune = 8, .wide = 0.7, .attack = 0.003,
     .decay = 0.5, .stays = 0.25, .release = 0.15, .pan = -0.2, .room = 0.2, .echo = 0.1},
    {.name = "pluck", .low = 60, .volume = 0.19, .width = 0.2, .detune = 8, .wide = 0.4, .attack = 0.002,
     .decay = 0.16, .stays = 0, .release = 0.1, .bright = 18, .dark = 3, .closes = 0.08, .pan = -0.5, .room = 0.2,
     .echo = 0.3},
    {.name = "glass", .low = 72, .volume = 0.15, .ratio = 5, .bend = 1.1, .detune = 6, .wide = 0.4, .attack = 0.002,
     .decay = 0.35, .stays = 0, .release = 0.3, .pan = 0.5, .room = 0.35, .echo = 0.3},
};

const Drum kDrums[] = {
    {.name = "kick", .volume = 0.52, .from = 170, .to = 48, .skin = 0.16, .noise = 0.1, .above = 2000,
     .rattle = 0.006, .room = 0},
    {.name = "snare", .volume = 0.33, .from = 260, .to = 180, .skin = 0.09, .noise = 0.8, .above = 1800,
     .rattle = 0.11, .crack = 0.6, .room = 0.2},
    {.name = "hat", .volume = 0.34, .noise = 1, .above = 8500, .rattle = 0.035, .pan = 0.3},
    {.name = "open", .volume = 0.22, .noise = 1, .above = 7500, .rattle = 0.12, .pan = 0.3},
    {.name = "crash", .volume = 0.2, .noise = 1, .above = 4500, .rattle = 1.1, .crack = 0.5, .pan = -0.3, .room = 0.3},
    {.name = "tom", .volume = 0.4, .from = 240, .to = 120, .skin = 0.22, .noise = 0.12, .above = 900, .rattle = 0.03,
     .pan = -0.35, .room = 0.2},
    {.name = "floor", .volume = 0.42, .from = 150, .to = 75, .skin = 0.28, .noise = 0.12, .above = 700,
     .rattle = 0.03, .pan = 0.35, .room = 0.2},
    {.name = "metal", .volume = 0.16, .from = 1480, .to = 1465, .skin = 0.12, .noise = 0.5, .above = 5000,
     .rattle = 0.05, .pan = -0.4, .room = 0.35},
};

template<class T, std::size_t n> const T* find_name(const T (&table)[n], const std::string& name) {
    auto found = std::ranges::find(table, name, &T::name);
    return found == std::end(table) ? nullptr : found;
}

struct String {
    f32 phase, modulator = 0;

    f32 next(const Musician& musician, f32 step, f32 bend) {
        phase += step, phase -= std::floor(phase);
        if (musician.ratio > 0) {
            modulator += musician.ratio * step, modulator -= std::floor(modulator);
            return std::sin(kTurn * phase + bend * std::sin(kTurn * modulator));
        }
        if (musician.width == 0) return saw(phase, step);
        f32 other = phase + musician.width;
        return saw(phase, step) - saw(other - std::floor(other), step);
    }
};

// Takes away what is above a pitch.
struct Filter {
    f32 band = 0, low = 0;

    f32 next(f32 value, f32 cut) {
        constexpr f32 kDamping = 1.2;
        f32 high = (value - (kDamping + cut) * band - low) / (1 + cut * (kDamping + cut));
        f32 middle = cut * high + band;
        band = cut * high + middle;
        f32 result = cut * middle + low;
        low = cut * middle + result;
        return result;
    }
};

f32 cut_at(f32 hz) { return std::tan(kTurn / 2 * hz / kRate); }

// A note that a musician plays: two strings, a little out of tune with each other.
class Voice {
public:
    Voice(const Musician& musician_, f32 pitch_) : musician(musician_), pitch(pitch_) {}

    // Asked now and then: what moves slowly.
    void move(f32 time) {
        constexpr f32 kHighest = 14500, kVibratoRate = 5.6, kVibratoStart = 0.22, kVibratoRise = 0.35;
        f32 closing = std::exp(-time / musician.closes);
        f32 late = std::clamp((time - kVibratoStart) / kVibratoRise, 0.0f, 1.0f);
        f32 sway = musician.vibrato * late * std::sin(kTurn * kVibratoRate * time);
        for (int s : {0, 1}) steps[s] = pitch / kRate * std::exp2((sway + (s ? 0.5f : -0.5f) * musician.detune) / 1200);
        bend = musician.bend * std::lerp(0.35f, 1.0f, closing);
        cut = cut_at(std::min(pitch * std::lerp(musician.dark, musician.bright, closing), kHighest));
    }
    f32 next(int string) {
        f32 sound = strings[string].next(musician, steps[string], bend);
        return musician.ratio > 0 ? sound : filters[string].next(sound, cut);
    }

private:
    const Musician& musician;
    f32 pitch, bend = 0, cut = 0, steps[2] = {};
    String strings[2] = {{0, 0}, {0.37f, 0.37f}};
    Filter filters[2];
};

}  // namespace

const Musician* find_musician(const std::string& name) { return find_name(kMusicians, name); }
const Drum* find_drum(const std::string& name) { return find_name(kDrums, name); }

void Hall::play(const Musician& musician, u32 start, u32 length, f32 pitch, f32 volume) {
    constexpr u32 kControl = 16;  // samples
    Voice voice(musician, pitch);
    f32 struck = 1, fall = std::exp(-1 / (musician.decay * kRate));
    u32 fading = u32(musician.release * kRate);
    for (u32 at = 0; at < length + fading && start + at < dry.left.size(); ++at) {
        f32 time = f32(at) / kRate;
        if (at % kControl == 0) voice.move(time);
        f32 level = volume * musician.volume * std::min(1.0f, time / musician.attack);
        level *= std::lerp(musician.stays, 1.0f, struck);
        if (at > length) level *= std::pow(1 - f32(at - length) / f32(fading), 3.0f);
        struck *= fall;
        f32 first = level * voice.next(0), second = level * voice.next(1), other = 1 - musician.wide;
        add(start + at, first + other * second, second + other * first, musician.pan, musician.room, musician.echo);
    }
}

void Hall::play(const Drum& drum, u32 start, f32 volume) {
    constexpr f32 kAttack = 0.0005, kDrop = 0.03, kCrack = 0.004, kRings = 6;
    Noise noise;
    Filter filter;
    f32 phase = 0, cut = cut_at(drum.above);
    u32 length = u32(kRings * std::max(drum.skin, drum.rattle) * kRate);
    for (u32 at = 0; at < length && start + at < dry.left.size(); ++at) {
        f32 time = f32(at) / kRate, sound = 0;
        if (drum.skin > 0) {
            phase += std::lerp(drum.to, drum.from, std::exp(-time / kDrop)) / kRate;
            sound = std::sin(kTurn * phase) * std::exp(-time / drum.skin);
        }
        f32 hiss = noise.next();
        hiss -= filter.next(hiss, cut);
        sound += hiss * (drum.noise * std::exp(-time / drum.rattle) + drum.crack * std::exp(-time / kCrack));
        sound *= volume * drum.volume * std::min(1.0f, time / kAttack) * (1 - f32(at) / f32(length));
        add(start + at, sound, sound, drum.pan, drum.room, 0);
    }
}

void Hall::add(u32 at, f32 left, f32 right, f32 pan, f32 to_room, f32 to_echo) {
    left *= std::min(1.0f, 1 - pan), right *= std::min(1.0f, 1 + pan);
    dry.left[at] += left, dry.right[at] += right;
    room.left[at] += to_room * left, room.right[at] += to_room * right;
    echo.left[at] += to_echo * left, echo.right[at] += to_echo * right;
}

namespace {

// Gives back what it took so many samples ago.
struct Delay {
    std::vector<f32> line;
    u32 at = 0;

    explicit Delay(u32 length) : line(length) {}
    f32 heard() const { return line[at]; }
    void take(f32 value) { line[at] = value, at = (at + 1) % u32(line.size()); }
};

// The walls of a room, heard on one side: sound that comes back ever softer and duller.
std::vector<f32> walls(const std::vector<f32>& sound, u32 farther) {
    constexpr f32 kComesBack = 0.8, kDull = 0.25, kScatter = 0.5;
    std::vector<f32> result(sound.size());
    for (u32 length : {811u, 862u, 927u, 984u}) {
        Delay wall(length + farther);
        f32 dull = 0;
        for (u32 i = 0; i < sound.size(); ++i) {
            f32 heard = wall.heard();
            dull = std::lerp(heard, dull, kDull);
            wall.take(sound[i] + kComesBack * dull);
            result[i] += heard / 2;
        }
    }
    for (u32 length : {403u, 320u, 161u}) {
        Delay scatter(length + farther);
        for (f32& value : result) {
            f32 heard = scatter.heard(), in = value + kScatter * heard;
            scatter.take(in);
            value = heard - kScatter * in;
        }
    }
    return result;
}

}  // namespace

Tape Hall::mix(u32 echo_delay) const {
    constexpr f32 kComesBack = 0.4;
    constexpr u32 kRightIsFarther = 17;
    Tape result = dry;
    std::vector<f32> left = walls(room.left, 0), right = walls(room.right, kRightIsFarther);
    Delay near(echo_delay), far(echo_delay);  // what comes back on one side goes on to the other
    for (u32 i = 0; i < result.left.size(); ++i) {
        f32 first = near.heard(), second = far.heard();
        near.take((echo.left[i] + echo.right[i]) / 2 + kComesBack * second);
        far.take(first);
        result.left[i] += left[i] + first;
        result.right[i] += right[i] + kComesBack * second;
    }
    return result;
}
