#include "runtime/audio/note.h"

#include <cmath>
#include <limits>
#include <numbers>

namespace {

constexpr f32 kMiddle = 64, kFull = 127;
constexpr f32 kStepSeconds = f32(Level::kStep) / kSampleRate;
static_assert(Level::kStep <= Resampler::kPitchBlock);

f32 squared(f32 volume) { return volume / kFull * (volume / kFull); }

}  // namespace

void Note::start(const Region& wanted, const Course& course, u8 number) {
    sounds = true;
    is_tied = is_awaited = is_over = false;
    track = number;
    region = &wanted;
    age = 0;
    vibrato = 0;
    sound.start(region->wave);
    level.start(course);
}

void Note::play(u8 wanted_key, u8 velocity, s32 wanted_pan, u32 length) {
    key = wanted_key;
    volume = squared(velocity) * region->volume;
    pan = region->pan + f32(wanted_pan) - kMiddle;
    ticks = region->plays_through ? 0 : length;
}

void Note::slide(f32 semitones, u32 steps) {
    away.set(semitones);
    away.move(0, steps);
}

// One that has just begun is never the softest.
f32 Note::loudness() const { return age ? now.left + now.right : std::numeric_limits<f32>::infinity(); }

void Note::tick(bool pedal) {
    if (ticks && --ticks == 0) is_over = true;
    if (is_over && !pedal) release();
}

void Note::advance(const Track& from, f32 whole_volume) {
    if (level.is_silent() || sound.has_ended()) {
        sounds = false;
        return;
    }
    f32 semitones = f32(key) - region->key + from.bend.value / 128 * f32(from.bend_range) + away.value;
    f32 gain = volume * whole_volume * squared(from.volume.value) * squared(from.second_volume.value);
    f32 place = pan + from.pan.value - kMiddle;
    if (from.vibrato_depth && f32(age) * kStepSeconds >= f32(from.vibrato_delay) * 0.005f) {
        f32 swing = std::sin(vibrato * 2 * std::numbers::pi_v<f32>) * f32(from.vibrato_depth) / 128;
        swing *= f32(from.vibrato_range);
        if (from.vibrato_target == Track::kPitch) semitones += swing;
        else if (from.vibrato_target == Track::kVolume) gain *= std::exp2(swing);  // 6 decibels
        else place += swing * kMiddle;
        vibrato += f32(from.vibrato_speed) * 100 / 256 * kStepSeconds;
        vibrato -= std::floor(vibrato);
    }
    sound.set_pitch(std::exp2(semitones / 12));
    away.next();

    Sides sides = region->wave.sides(place);
    sides = {gain * sides.left, gain * sides.right};
    now = age++ ? next : Sides{sides.left * level.gain(), sides.right * level.gain()};
    level.advance();
    next = {sides.left * level.gain(), sides.right * level.gain()};
    change = {(next.left - now.left) / Level::kStep, (next.right - now.right) / Level::kStep};
}

void Note::add(f32* sum, const f32* gains, u32 frames) {
    f32 rows[Wave::kChannels][Level::kStep];
    u32 count = sound.read(rows[0], Level::kStep, frames), channels = sound.wave().channel_count;
    for (u32 channel = 2; channel < channels; ++channel)
        for (u32 i = 0; i < count; ++i) rows[channel % 2][i] += rows[channel][i];
    const f32 *on_left = rows[0], *on_right = rows[channels > 1];
    auto [left, right] = now;
    for (u32 i = 0; i < count; ++i) {
        sum[2 * i] += gains[i] * left * on_left[i];
        sum[2 * i + 1] += gains[i] * right * on_right[i];
        left += change.left, right += change.right;
    }
    now = {left, right};
}
