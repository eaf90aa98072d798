#include "runtime/audio/mixer.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace {

constexpr u32 kSmooth = kSampleRate / 200;  // volumes never jump, so nothing clicks
constexpr u32 kBlock = 512;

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

    Wave wave;  // from here on the mixer's while active
    u32 position;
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

// Adds the voice to the sum; false when it has ended.
bool add(Voice& voice, f32* sum, u32 frames) {
    follow_wishes(voice);
    if (!voice.heard) return !voice.stopped;
    const Wave& wave = voice.wave;
    for (u32 i = 0; i < frames; ++i) {
        f32 presence = voice.presence.next();
        if (presence == 0) return !voice.stopped;
        f32 gain = presence * voice.volume.next();
        const be_s16* frame = wave.samples + std::size_t(voice.position) * wave.channels;
        sum[2 * i] += gain * frame[0];
        sum[2 * i + 1] += gain * frame[wave.channels - 1];
        if (++voice.position < wave.frames) continue;
        if (wave.loop_start == wave.frames) return false;
        voice.position = wave.loop_start;
    }
    return true;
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
        voice.wave = wave;
        voice.position = 0;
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
