#include "runtime/audio/mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

namespace {

constexpr u32 kSmooth = kSampleRate / 200;  // volumes never jump, so nothing clicks
constexpr u32 kBlock = 512;
constexpr u64 kOne = 1ull << 32;  // a frame, where places between frames are counted

struct Ramp {
    f32 value, target, step;
    u32 left;

    void set(f32 to) { value = target = to, left = 0; }
    void move(f32 to, u32 frames) { target = to, step = (to - value) / f32(frames), left = frames; }
    f32 next() {
        if (left) value = --left ? value + step : target;
        return value;
    }
};

// Brings a wave to the output's rate, on a curve through the two samples around each place and their neighbours.
struct Resampler {
    static constexpr u32 kTaps = 4, kRow = kBlock * (Wave::kHighestRate / kSampleRate) + kTaps;

    WaveReader reader;
    u64 step, place;  // place is that of the next output frame after the second frame held
    u64 rest;         // frames from there to the sound's end
    u32 held;         // frames that are decoded already and still needed
    s16 frames[Wave::kChannels][kTaps];

    void start(const Wave& wave) {
        reader.start(wave);
        step = wave.rate * kOne / kSampleRate;
        place = 0;
        rest = wave.frames;
        held = 1;  // silence before the first frame
        for (auto& row : frames) row[0] = 0;
    }
    bool add(f32* sum, const f32* gains, u32 count);
};

struct VolumeChange {
    f32 volume;
    u32 frames;
};
constexpr VolumeChange kNoChange{-1, 0};
static_assert(std::atomic<VolumeChange>::is_always_lock_free);

struct Voice {
    std::atomic<bool> active;  // set by the game's side when all else is in place, cleared by the mixer

    std::atomic<VolumeChange> change;  // the game's wishes
    std::atomic<bool> paused, stopped;

    Resampler sound;  // from here on the mixer's while active
    bool heard;
    Ramp volume, presence;  // presence is 0 while paused and after a stop
};

Voice voices[kVoices];
std::atomic<bool> mono;

void follow_wishes(Voice& voice) {
    VolumeChange change = voice.change.exchange(kNoChange);
    if (change.volume >= 0) {
        if (voice.heard) voice.volume.move(change.volume, std::max(change.frames, kSmooth));
        else voice.volume.set(change.volume);
        voice.heard = true;
    }
    f32 presence = voice.paused || voice.stopped ? 0 : 1;
    if (presence != voice.presence.target) voice.presence.move(presence, kSmooth);
}

f32 between(const s16* frames, f32 part) {
    f32 a = frames[0], b = frames[1], c = frames[2], d = frames[3];
    return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
}

// Adds the sound to the sum; false when it has ended.
bool Resampler::add(f32* sum, const f32* gains, u32 count) {
    static s16 rows[Wave::kChannels][kRow];
    const Wave& wave = reader.wave();
    if (!wave.loops()) count = u32(std::min<u64>(count, (rest * kOne - place + step - 1) / step));
    if (count == 0) return wave.loops() || rest > 0;

    u32 needed = u32((place + (count - 1) * step) / kOne) + kTaps;
    for (u32 i = 0; i < wave.channel_count; ++i) std::copy_n(frames[i], held, rows[i]);
    u32 there = held + reader.read(&rows[0][held], kRow, needed - held);
    for (u32 i = 0; i < wave.channel_count; ++i) std::fill(rows[i] + there, rows[i] + needed, 0);
    for (u32 channel = 0; channel < wave.channel_count; ++channel) {
        auto [left, right] = std::pair(wave.channels[channel].left, wave.channels[channel].right);
        u64 at = place;
        for (u32 i = 0; i < count; ++i, at += step) {
            f32 value = gains[i] * between(rows[channel] + at / kOne, f32(u32(at)) * 0x1p-32f);
            sum[2 * i] += left * value;
            sum[2 * i + 1] += right * value;
        }
    }
    place += count * step;
    u32 passed = u32(place / kOne);
    place %= kOne;
    held = needed - passed;
    for (u32 i = 0; i < wave.channel_count; ++i) std::copy_n(rows[i] + passed, held, frames[i]);
    if (wave.loops()) return true;
    rest -= std::min<u64>(rest, passed);
    return rest > 0;
}

// Adds the voice to the sum; false when it has ended.
bool add(Voice& voice, f32* sum, u32 frames) {
    follow_wishes(voice);
    if (!voice.heard) return !voice.stopped;
    f32 gains[kBlock];
    u32 count = 0;
    for (; count < frames; ++count) {
        f32 presence = voice.presence.next();
        if (presence == 0) break;
        gains[count] = presence * voice.volume.next();
    }
    bool silenced = count < frames && voice.stopped;
    return voice.sound.add(sum, gains, count) && !silenced;
}

// Leaves all but the loudest sums as they are and bends those, which would crackle if they were cut.
s16 to_sample(f32 sum) {
    constexpr f32 kKnee = 26000, kRoom = 32767 - kKnee;
    f32 above = std::abs(sum) - kKnee;
    if (above > 0) sum = std::copysign(kKnee + kRoom * std::tanh(above / kRoom), sum);
    return s16(std::lrint(sum));
}

}  // namespace

u32 voice_start(const Wave& wave) {
    for (u32 i = 0; i < kVoices; ++i) {
        Voice& voice = voices[i];
        if (voice.active.load(std::memory_order_acquire)) continue;
        voice.change = kNoChange;
        voice.paused = voice.stopped = false;
        voice.sound.start(wave);
        voice.heard = false;
        voice.presence.set(1);
        voice.active.store(true, std::memory_order_release);
        return i;
    }
    return kNoVoice;
}

void voice_set_volume(u32 voice, f32 volume, u32 frames) { voices[voice].change = VolumeChange{volume, frames}; }
void voice_pause(u32 voice, bool pause) { voices[voice].paused = pause; }
void voice_stop(u32 voice) { voices[voice].stopped = true; }
bool voice_active(u32 voice) { return voices[voice].active.load(std::memory_order_acquire); }

void mix_set_mono(bool on) { mono = on; }

void mix(s16* output, u32 frames) {
    while (frames) {
        f32 sum[2 * kBlock] = {};
        u32 count = std::min(frames, kBlock);
        for (Voice& voice : voices)
            if (voice.active.load(std::memory_order_acquire) && !add(voice, sum, count))
                voice.active.store(false, std::memory_order_release);
        if (mono)
            for (u32 i = 0; i < count; ++i) sum[2 * i] = sum[2 * i + 1] = (sum[2 * i] + sum[2 * i + 1]) / 2;
        for (u32 i = 0; i < 2 * count; ++i) *output++ = to_sample(sum[i]);
        frames -= count;
    }
}
