#include "runtime/audio/mixer.h"
#include "sample/sound_writer.h"

#include <benchmark/benchmark.h>

namespace {

Recording noise(u32 channels, u32 frames, u32 rate) {
    Recording recording{{}, Wave::kAdpcm, rate, 0};
    u32 random = 1;
    for (u32 i = 0; i < channels; ++i) {
        recording.channels.emplace_back(frames);
        for (s16& sample : recording.channels[i]) sample = s16((random = random * 1664525 + 1013904223) >> 18);
    }
    return recording;
}

// A second of all effects at once.
void mix_all_effects(benchmark::State& state) {
    WaveFile file = make_waves({{noise(1, 20000, u32(state.range(0)))}});
    std::vector<u32> voices;
    for (u32 i = 0; i < 128; ++i) {
        voices.push_back(voice_start(read_wave_sound(file.sounds, file.samples, 0)));
        voice_set_volume(voices.back(), 0.01f, 0);
    }
    std::vector<s16> heard(2 * kSampleRate);
    for (auto _ : state) mix(heard.data(), kSampleRate);
    for (u32 voice : voices) voice_stop(voice);
    mix(heard.data(), kSampleRate);
}

void read_effect(benchmark::State& state) {
    WaveFile file = make_waves({{noise(1, 100, 32000)}, {noise(1, 100, 32000)}}, WaveStore(state.range(0)));
    for (auto _ : state) benchmark::DoNotOptimize(read_wave_sound(file.sounds, file.samples, 1));
}

void start_music(benchmark::State& state) {
    Bytes file = make_stream(noise(2, 30 * kSampleRate, kSampleRate));
    s16 heard[2 * 512];
    for (auto _ : state) {
        u32 voice = voice_start(read_stream(file));
        voice_set_volume(voice, 1, 0);
        mix(heard, 512);
        voice_stop(voice);
        mix(heard, 512);
    }
}

}  // namespace

BENCHMARK(mix_all_effects)->Arg(22050)->Arg(32000)->Arg(48000)->Unit(benchmark::kMillisecond);
BENCHMARK(read_effect)->DenseRange(0, 3)->ArgName("store")->Unit(benchmark::kNanosecond);
BENCHMARK(start_music)->Unit(benchmark::kMicrosecond);
