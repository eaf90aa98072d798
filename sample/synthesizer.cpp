#include "sample/synthesizer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

// The jump is rounded over two samples: a sharp one would add false notes.
f32 saw(f32 phase, f32 step) {
    f32 before = std::max(0.0f, 1 - (1 - phase) / step), behind = std::max(0.0f, 1 - phase / step);
    return 2 * phase - 1 - before * before + behind * behind;
}

static f32 wave(Waveform waveform, f32 phase, f32 step) {
    f32 angle = phase * 2 * std::numbers::pi_v<f32>;
    if (waveform == kSine) return std::sin(angle);
    if (waveform == kTriangle) return 4 * std::abs(phase - 0.5f) - 1;
    if (waveform == kSaw) return saw(phase, step);
    return 0.6f * std::sin(angle) + 0.3f * std::sin(2 * angle) + 0.2f * std::sin(3 * angle);
}

void Tape::add(const Tone& tone, u32 later) {
    u32 start = later + u32(tone.start * kRate), count = u32(tone.length * kRate);
    f32 hz = tone.from, slide = std::pow(tone.to / tone.from, 1 / f32(count));
    f32 phase = 0, value_before = 0, value_after = 0;  // of noise
    Noise noise{tone.seed};
    bool is_noise = tone.waveform == kNoise || tone.waveform == kCrackle;
    for (u32 i = 0; i < count && start + i < left.size(); ++i, hz *= slide) {
        phase += hz / kRate;
        if (phase >= 1) {
            phase -= std::floor(phase);
            value_before = std::exchange(value_after, noise.next());
            if (tone.waveform == kCrackle && (noise.state >> 8) % 64 != 0) value_after = 0;
        }
        f32 value = is_noise ? std::lerp(value_before, value_after, phase) : wave(tone.waveform, phase, hz / kRate);
        f32 done = f32(i) / f32(count);
        f32 rise = f32(i) / (tone.attack * kRate), fall = (1 - done) / 0.2f;
        value *= tone.volume * std::exp(-tone.decay * done) * std::min({1.0f, rise, fall});
        left[start + i] += value * std::min(1.0f, 1 - tone.pan);
        right[start + i] += value * std::min(1.0f, 1 + tone.pan);
    }
}

std::vector<s16> samples(const std::vector<f32>& values, f32 level) {
    std::vector<s16> result;
    for (f32 value : values) result.push_back(s16(std::lrint(std::clamp(level * value, -1.0f, 1.0f) * 32767)));
    return result;
}
