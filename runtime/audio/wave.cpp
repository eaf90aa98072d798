#include "runtime/audio/wave.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

constexpr u32 kAdpcmBytes = 1 + Wave::kAdpcmFrame / 2;

u64 Wave::frames_size(Format format, u32 frames) {
    if (format == kAdpcm) return (u64(frames) + kAdpcmFrame - 1) / kAdpcmFrame * kAdpcmBytes;
    return u64(frames) * (format == kBits16 ? 2 : 1);
}

Sides Wave::sides(f32 pan) const {
    f32 right = (std::clamp(pan, 1.0f, 127.0f) - 1) / 126;
    Sides sides{std::sqrt(1 - right), std::sqrt(right)};
    if (channel_count == 1) return sides;
    constexpr f32 kWhole = std::numbers::sqrt2_v<f32>;
    return {std::min(sides.left * kWhole, 1.0f), std::min(sides.right * kWhole, 1.0f)};
}

void WaveReader::start(const Wave& wave) {
    source = wave;
    position = 0;
    for (u32 i = 0; i < wave.channel_count; ++i) {
        const Adpcm* adpcm = wave.channels[i].adpcm;
        history[i] = adpcm ? History{adpcm->last, adpcm->before} : History{};
    }
}

// The loop goes on with what was decoded before its start the first time, so it sounds the same each time.
u32 WaveReader::read(s16* rows, u32 row_length, u32 count) {
    u32 done = 0;
    while (done < count) {
        if (position == source.frames) {
            if (!source.loops()) break;
            position = source.loop_start;
            std::copy(std::begin(loop_history), std::end(loop_history), history);
        } else if (position == source.loop_start) {
            std::copy(std::begin(history), std::end(history), loop_history);
        }
        u32 stop = position < source.loop_start ? source.loop_start : source.frames;
        u32 block_rest = source.block_frames - position % source.block_frames;
        u32 part = std::min({count - done, stop - position, block_rest});
        for (u32 i = 0; i < source.channel_count; ++i) decode(i, part, rows + i * row_length + done);
        position += part;
        done += part;
    }
    return done;
}

// Stays in one block.
void WaveReader::decode(u32 channel, u32 count, s16* output) {
    const Wave::Channel& from = source.channels[channel];
    u32 block = position / source.block_frames, at = position % source.block_frames;
    bool is_last = block == (source.frames - 1) / source.block_frames;
    const u8* data = is_last ? from.last_data : from.data + std::size_t(block) * source.block_step;
    if (source.format == Wave::kBits8) {
        for (u32 i = 0; i < count; ++i) output[i] = s16(s8(data[at + i]) * 256);
        return;
    }
    if (source.format == Wave::kBits16) {
        auto* samples = reinterpret_cast<const be_s16*>(data) + at;
        std::copy_n(samples, count, output);
        return;
    }
    s64 last = history[channel].last, before = history[channel].before;
    for (u32 end = at + count; at < end;) {
        const u8* frame = data + at / Wave::kAdpcmFrame * kAdpcmBytes;
        u32 first = at % Wave::kAdpcmFrame, part = std::min(end - at, Wave::kAdpcmFrame - first);
        const be_s16* pair = from.adpcm->coefficients[frame[0] >> 4 & 7];
        s64 scale = s64(2048) << (frame[0] & 15), c1 = pair[0], c2 = pair[1];
        u64 halves = *reinterpret_cast<const be_u64*>(frame) << (8 + 4 * first);  // the next one is the highest
        for (u32 i = 0; i < part; ++i, halves <<= 4) {
            s64 known = (s64(halves) >> 60) * scale + 1024 + c2 * before;  // all that can be done before the last one
            before = last;
            last = (known + c1 * last) >> 11;
            if (last != s16(last)) [[unlikely]]
                last = std::clamp<s64>(last, -32768, 32767);
            *output++ = s16(last);
        }
        at += part;
    }
    history[channel] = {s32(last), s32(before)};
}
