#include "runtime/audio/note.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

constexpr f32 kMiddle = 64, kFull = 127;
constexpr f32 kStepSeconds = f32(Level::kStep) / kSampleRate;
static_assert(Level::kStep <= Resampler::kPitchBlock);

f32 squared(f32 volume) {
    volume = std::min(volume, kFull) / kFull;
    return volume * volume;
}

}  // namespace

void Note::start(const Region& wanted, const Envelope& envelope, u8 number) {
    sounds = true;
    is_tied = is_awaited = is_over = false;
    track = number;
    region = &wanted;
    age = 0;
    vibrato = 0;
    sound.start(region->wave);
    level.start(envelope);
}

void Note::play(u8 wanted_key, u8 velocity, s32 wanted_pan, u32 length) {
    key = wanted_key;
    volume = squared(velocity) * region->volume;
    pan = region->pan + f32(wanted_pan) - kMiddle;
    ticks = length;
}

void Note::slide(f32 semitones, u32 steps) {
    away.set(semitones);
    away.move(0, steps);
}

// One that has just begun is never the softest.
f32 Note::loudness() const { return age ? fade.to.left + fade.to.right : std::numeric_limits<f32>::infinity(); }

void Note::tick(const Track& setup) {
    if (ticks && --ticks == 0) is_over = true;
    bool goes_on = setup.pedal || (region->plays_through && (setup.plays || !sound.wave().loops()));
    if (is_over && !goes_on) release();
}

void Note::advance(const Track& setup, f32 whole_volume) {
    if (level.is_silent() || sound.has_ended()) {
        sounds = false;
        return;
    }
    f32 semitones = f32(key) - region->key + setup.bend.value / 128 * f32(setup.bend_range) + away.value;
    f32 gain = volume * whole_volume * squared(setup.volume.value) * squared(setup.second_volume.value);
    f32 place = pan + setup.pan.value - kMiddle;
    if (setup.vibrato_depth && f32(age) * kStepSeconds >= f32(setup.vibrato_delay) * 0.005f) {
        f32 swing = std::sin(vibrato * 2 * std::numbers::pi_v<f32>) * f32(setup.vibrato_depth) / 128;
        swing *= f32(setup.vibrato_range);
        if (setup.vibrato_target == Track::kPitch) semitones += swing;
        else if (setup.vibrato_target == Track::kVolume) gain *= std::exp2(std::min(swing, 1.0f));  // 6 decibels
        else place += swing * kMiddle;
        vibrato += f32(setup.vibrato_speed) * 100 / 256 * kStepSeconds;
        vibrato -= std::floor(vibrato);
    }
    sound.set_pitch(std::exp2(semitones / 12));
    away.next();

    Sides sides = region->wave.sides(place) * gain;
    Sides from = age++ ? fade.to : sides * level.gain();
    level.advance();
    fade = {from, sides * level.gain(), Level::kStep};
}
