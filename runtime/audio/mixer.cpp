#include "runtime/audio/mixer.h"

#include "runtime/audio/score_player.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace {

constexpr u32 kSmooth = kSampleRate / 200;        // volumes never jump, so nothing clicks
constexpr u32 kLongestRelease = kSampleRate / 4;  // of what is stopped
constexpr u32 kBlock = Resampler::kBlock;

struct VolumeChange {
    f32 volume;
    u32 frames;
};
constexpr VolumeChange kNoChange{-1, 0};
static_assert(std::atomic<VolumeChange>::is_always_lock_free);

struct Voice {
    enum State : u8 { kFree, kPlays, kRings };  // the last one: its score has ended, but not its last notes

    std::atomic<State> state;  // kPlays is set by the game's side when all else is in place, the others by the mixer

    std::atomic<VolumeChange> change;  // the game's wishes
    std::atomic<bool> paused, stopped;

    bool is_score;  // from here on the mixer's unless the voice is free
    std::unique_ptr<ScorePlayer> player;
    Resampler wave;
    Level level;  // of the wave, and how loud that makes it
    Ramp loudness;
    bool heard;
    Ramp volume, presence;  // presence is 0 while paused and after a stop
};

Voice voices[kVoices];
ScoreCommons score_commons;
std::atomic<bool> mono;

void follow_wishes(Voice& voice) {
    VolumeChange change = voice.change.exchange(kNoChange);
    if (change.volume >= 0) {
        if (voice.heard) voice.volume.move(change.volume, std::max(change.frames, kSmooth));
        else voice.volume.set(change.volume);
        voice.heard = true;
    }
    bool paused = voice.paused, stopped = voice.stopped;
    f32 presence = paused || stopped ? 0 : 1;
    if (presence == voice.presence.target) return;
    voice.presence.move(presence, paused || !stopped ? kSmooth : kLongestRelease);
    if (!stopped) return;
    if (voice.is_score) voice.player->release();
    else voice.level.release();
}

// Brings the wave's envelope into the gains -> for how many frames it is heard.
u32 follow_envelope(Voice& voice, f32* gains, u32 count) {
    if (voice.level.is_steady() && !voice.loudness.left) return count;
    for (u32 i = 0; i < count; ++i) {
        if (!voice.loudness.left) {
            if (voice.level.is_silent()) return i;
            voice.level.advance();
            voice.loudness.move(voice.level.gain(), Level::kStep);
        }
        gains[i] *= voice.loudness.next();
    }
    return count;
}

bool add_wave(Voice& voice, f32* sum, f32* gains, u32 count) {
    u32 heard = follow_envelope(voice, gains, count);
    Sides volume = voice.wave.wave().volume;
    Fade even{volume, volume};
    voice.wave.add(sum, gains, heard, even);
    return heard == count && !voice.wave.has_ended();
}

// Adds the voice to the sum; false when it has ended.
bool add(Voice& voice, f32* sum, u32 frames) {
    if (voice.stopped && !voice.heard) return false;  // or its beginning would click
    follow_wishes(voice);
    if (!voice.heard) return true;
    f32 gains[kBlock];
    u32 count = 0;
    for (; count < frames; ++count) {
        f32 presence = voice.presence.next();
        if (presence == 0) break;
        gains[count] = presence * voice.volume.next();
    }
    bool silenced = count < frames && voice.stopped;
    return (voice.is_score ? voice.player->add(sum, gains, count) : add_wave(voice, sum, gains, count)) && !silenced;
}

// Leaves all but the loudest sums as they are and bends those, which would crackle if they were cut.
s16 to_sample(f32 sum) {
    constexpr f32 kKnee = 26000, kRoom = 32767 - kKnee;
    f32 above = std::abs(sum) - kKnee;
    if (above > 0) sum = std::copysign(kKnee + kRoom * std::tanh(above / kRoom), sum);
    return s16(std::lrint(sum));
}

template<class F> u32 start_voice(F prepare) {
    for (u32 i = 0; i < kVoices; ++i) {
        Voice& voice = voices[i];
        if (voice.state.load(std::memory_order_acquire) != Voice::kFree) continue;
        voice.change = kNoChange;
        voice.paused = voice.stopped = false;
        prepare(voice);
        voice.heard = false;
        voice.presence.set(1);
        voice.state.store(Voice::kPlays, std::memory_order_release);
        return i;
    }
    return kNoVoice;
}

}  // namespace

u32 voice_start(const Wave& wave) {
    return start_voice([&](Voice& voice) {
        voice.is_score = false;
        voice.wave.start(wave);
        voice.level.start(wave.envelope);
        voice.loudness.set(voice.level.gain());
    });
}

u32 voice_start(const Score& score) {
    return start_voice([&](Voice& voice) {
        voice.is_score = true;
        if (!voice.player) voice.player = std::make_unique<ScorePlayer>();
        voice.player->start(score, score_commons);
    });
}

void voice_set_volume(u32 voice, f32 volume, u32 frames) { voices[voice].change = VolumeChange{volume, frames}; }
void voice_pause(u32 voice, bool pause) { voices[voice].paused = pause; }
void voice_stop(u32 voice) { voices[voice].stopped = true; }
bool voice_plays(u32 voice) { return voices[voice].state == Voice::kPlays; }
bool voice_active(u32 voice) { return voices[voice].state.load(std::memory_order_acquire) != Voice::kFree; }

void mix_set_mono(bool on) { mono = on; }

void mix(s16* output, u32 frames) {
    while (frames) {
        f32 sum[2 * kBlock] = {};
        u32 count = std::min(frames, kBlock);
        u32 notes = 0;
        for (Voice& voice : voices) {
            if (voice.state.load(std::memory_order_acquire) == Voice::kFree) continue;
            if (!add(voice, sum, count)) {
                voice.state.store(Voice::kFree, std::memory_order_release);
            } else if (voice.is_score) {
                notes += voice.player->sounding();
                if (!voice.player->plays()) voice.state = Voice::kRings;
            }
        }
        score_commons.notes = notes;
        if (mono)
            for (u32 i = 0; i < count; ++i) sum[2 * i] = sum[2 * i + 1] = (sum[2 * i] + sum[2 * i + 1]) / 2;
        for (u32 i = 0; i < 2 * count; ++i) *output++ = to_sample(sum[i]);
        frames -= count;
    }
}
