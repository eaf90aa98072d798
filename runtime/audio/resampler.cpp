#include "runtime/audio/resampler.h"

#include <algorithm>
#include <cstring>

namespace {

using Four = f32 __attribute__((vector_size(16)));
using Whole = s32 __attribute__((vector_size(16)));

Four load(const f32* from) {
    Four numbers;
    std::memcpy(&numbers, from, sizeof numbers);
    return numbers;
}

// Numbers of both: 0 to 3 are those of `one`, 4 to 7 those of `two`.
template<s32... kFrom> Four pick(Four one, Four two) {
#ifdef __clang__
    return __builtin_shufflevector(one, two, kFrom...);
#else
    return __builtin_shuffle(one, two, Whole{kFrom...});
#endif
}

// For four places at once, each with its taps.
Four between(Four one, Four two, Four three, Four four, Four part) {
    Four ab = pick<0, 4, 1, 5>(one, two), cd = pick<2, 6, 3, 7>(one, two);
    Four more_ab = pick<0, 4, 1, 5>(three, four), more_cd = pick<2, 6, 3, 7>(three, four);
    Four a = pick<0, 1, 4, 5>(ab, more_ab), b = pick<2, 3, 6, 7>(ab, more_ab);
    Four c = pick<0, 1, 4, 5>(cd, more_cd), d = pick<2, 3, 6, 7>(cd, more_cd);
    return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
}

}  // namespace

void Resampler::start(const Wave& wave) {
    reader.start(wave);
    step = wave.rate * kOne / kSampleRate;
    place = 0;
    rest = wave.frames;
    held = 1;  // silence before the first frame
    for (auto& row : frames) row[0] = 0;
}

void Resampler::set_pitch(f32 factor) {
    step = u64(std::clamp(f64(factor) * f64(wave().rate * kOne / kSampleRate), 1.0, f64(kHighestPitch * kOne)));
}

void Resampler::add(f32* sum, const f32* gains, u32 count, Fade& fade) {
    static Row rows[Wave::kChannels];
    count = read(rows, count);
    u32 channels = wave().channel_count;
    for (u32 channel = 2; channel < channels; ++channel)
        for (u32 i = 0; i < count; ++i) rows[channel % 2][i] += rows[channel][i];
    const f32 *left = rows[0], *right = rows[channels > 1];

    // Two frames at a time, each with its left and its right.
    Four from{fade.from.left, fade.from.right, fade.from.left, fade.from.right};
    Four to{fade.to.left, fade.to.right, fade.to.left, fade.to.right};
    Four change = (to - from) / f32(fade.length);
    Four at{f32(fade.done), f32(fade.done), f32(fade.done + 1), f32(fade.done + 1)};
    u32 i = 0;
    for (; i + 2 <= count; i += 2, at += 2.0f) {
        Four values{left[i], right[i], left[i + 1], right[i + 1]};
        Four gain{gains[i], gains[i], gains[i + 1], gains[i + 1]};
        Four result = load(sum + 2 * i) + gain * values * (from + change * at);
        std::memcpy(sum + 2 * i, &result, sizeof result);
    }
    if (i < count) {
        sum[2 * i] += gains[i] * left[i] * (from[0] + change[0] * at[0]);
        sum[2 * i + 1] += gains[i] * right[i] * (from[1] + change[1] * at[0]);
    }
    fade.done += count;
}

u32 Resampler::read(Row* output, u32 count) {
    static s16 rows[Wave::kChannels][kRow];
    const Wave& from = wave();
    if (!from.loops()) count = u32(std::min<u64>(count, (rest * kOne - place + step - 1) / step));
    if (count == 0) return 0;

    u32 passed = u32((place + count * step) / kOne);
    u32 needed = std::max(u32((place + (count - 1) * step) / kOne) + kTaps, passed);
    for (u32 i = 0; i < from.channel_count; ++i) std::copy_n(frames[i], held, rows[i]);
    u32 there = held + reader.read(&rows[0][held], kRow, needed - held);
    for (u32 i = 0; i < from.channel_count; ++i) std::fill(rows[i] + there, rows[i] + needed, 0);
    for (u32 channel = 0; channel < from.channel_count; ++channel) {
        static f32 row[kRow + 4 * kHighestPitch];  // places are looked up in fours
        std::copy_n(rows[channel], needed, row);
        u64 at = place;
        for (u32 i = 0; i < count; i += 4, at += 4 * step) {
            u64 places[] = {at, at + step, at + 2 * step, at + 3 * step};
            auto taps = [&](u32 j) { return load(row + places[j] / kOne); };
            Four parts{f32(u32(places[0])), f32(u32(places[1])), f32(u32(places[2])), f32(u32(places[3]))};
            Four values = between(taps(0), taps(1), taps(2), taps(3), parts * 0x1p-32f);
            std::memcpy(output[channel] + i, &values, sizeof values);
        }
    }
    place = (place + count * step) % kOne;
    held = needed - passed;
    for (u32 i = 0; i < from.channel_count; ++i) std::copy_n(rows[i] + passed, held, frames[i]);
    rest -= std::min<u64>(rest, passed);
    return count;
}
