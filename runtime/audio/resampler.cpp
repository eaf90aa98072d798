#include "runtime/audio/resampler.h"

#include <algorithm>

namespace {

f32 between(const s16* frames, f32 part) {
    f32 a = frames[0], b = frames[1], c = frames[2], d = frames[3];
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
    constexpr f64 kHighest = f64(kOne) * ((kRow - 2 * kTaps) / kPitchBlock);
    step = u64(std::clamp(f64(factor) * f64(wave().rate * kOne / kSampleRate), 1.0, kHighest));
}

u32 Resampler::read(f32* output, u32 row_length, u32 count) {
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
        u64 at = place;
        for (u32 i = 0; i < count; ++i, at += step)
            output[channel * row_length + i] = between(rows[channel] + at / kOne, f32(u32(at)) * 0x1p-32f);
    }
    place = (place + count * step) % kOne;
    held = needed - passed;
    for (u32 i = 0; i < from.channel_count; ++i) std::copy_n(rows[i] + passed, held, frames[i]);
    rest -= std::min<u64>(rest, passed);
    return count;
}
