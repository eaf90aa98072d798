/*
 * Measures what it costs to mix many voices, to start scores and music, and to read sounds and
 * archives. The functions prepare their files in memory before the loop over the state, so that
 * this work isn't timed. Voices belong to the mixer and outlast a function, which is why they are
 * stopped and mixed once more afterwards. The registrations at the end choose the arguments that
 * the functions read with state.range(0).
 */
#include "runtime/audio/mixer.h"
#include "runtime/audio/score_player.h"
#include "sample/sound_writer.h"
#include "tests/support/sound.h"

#include <benchmark/benchmark.h>

namespace {

Recording noise(u32 channels, u32 frames, u32 rate) {
    // The loop start of 0 repeats the whole recording, so a voice that plays it doesn't run out
    // while it is measured.
    Recording recording{{}, Wave::kAdpcm, rate, 0};
    u32 random = 1;
    for (u32 i = 0; i < channels; ++i) {
        recording.channels.emplace_back(frames);
        // The fixed seed gives the same noise on each run. The shift leaves the upper 14 of 32
        // bits, so the samples lie between 0 and 16383 and fit an s16.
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
        // 128 voices at 0.01 of at most 16383 add up to about 20970, which stays below the 32767
        // that a sample can hold.
        voice_set_volume(voices.back(), 0.01f, 0);
    }
    std::vector<s16> heard(2 * kSampleRate);
    for (auto _ : state) mix(heard.data(), kSampleRate);
    for (u32 voice : voices) voice_stop(voice);
    // A stopped voice ends while the mixer goes on, so this second keeps its fade out of the next
    // benchmark.
    mix(heard.data(), kSampleRate);
}

// An endless alarm of four notes at once, with vibrato. With a slow release some 13 more still fade.
Score make_alarm(u8 release = 127) {
    BankRoom room;
    ScoreWriter score = ScoreWriter().set(Command::kVibratoDepth, 40);
    score.loop(0, ScoreWriter().chord("C4 E4 G4 C5", 24).chord("C4 F4 A4 C5", 24));
    // Static, so that the file's bytes outlast the return; another call writes over them.
    static ScoreFile file;
    file = make_scores({score}, {{{{noise(1, 2000, 32000), 127, 64, 1, {110, 100, 100, release}}}}});
    return {read_commands(file.scores), 0, read_bank(file.bank.sounds, file.bank.samples, room).bank};
}

// A second of as many scores at once.
void mix_all_scores(benchmark::State& state) {
    Score alarm = make_alarm(u8(state.range(0)));
    std::vector<u32> voices;
    for (u32 i = 0; i < 128; ++i) {
        voices.push_back(voice_start(alarm));
        voice_set_volume(voices.back(), 0.01f, 0);
    }
    std::vector<s16> heard(2 * kSampleRate);
    for (auto _ : state) mix(heard.data(), kSampleRate);
    for (u32 voice : voices) voice_stop(voice);
    mix(heard.data(), kSampleRate);
}

void start_score(benchmark::State& state) {
    Score alarm = make_alarm();
    s16 heard[2];
    for (auto _ : state) {
        u32 voice = voice_start(alarm);
        // Only voice_start() is timed. Stopping the voice and mixing one stereo frame happen while
        // the clock stands.
        state.PauseTiming();
        voice_stop(voice);
        mix(heard, 1);
        state.ResumeTiming();
    }
}

void find_score_fault(benchmark::State& state) {
    Score alarm = make_alarm();
    for (auto _ : state) benchmark::DoNotOptimize(ScorePlayer::find_fault(alarm));
}

// The start of a game whose archive has thousands of sounds, one half waves and the other endless scores.
void load_large_archive(benchmark::State& state) {
    constexpr u32 kWaves = 2000;
    // The archive lists 4000 sounds: 2000 waves of their own, and 2000 sequences that share 100
    // scores through i % 100. The 50 instruments hold five seconds of noise each, 160000 frames at
    // 32000 Hz.
    std::vector<WaveEffect> effects(kWaves, {noise(1, 1000, 32000)});
    ScoreWriter score;
    score.loop(0, ScoreWriter().chord("C4 E4 G4 C5", 24).chord("C4 F4 A4 C5", 24));
    std::vector<ListedSound> sounds;
    for (u32 i = 0; i < kWaves; ++i) sounds.push_back({ArchiveSound::kWave, 0, i});
    for (u32 i = 0; i < kWaves; ++i) sounds.push_back({ArchiveSound::kSequence, 1, i % 100});
    ScoreFile scores = make_scores(std::vector<ScoreWriter>(100, score),
                                   std::vector<InstrumentParts>(50, {{noise(1, 160000, 32000)}}));
    Bytes archive = make_sound_archive(sounds, {}, make_waves(effects), {0}, scores);
    auto* copy = static_cast<u8*>(heap_b_alloc(u32(archive.size())));
    std::copy(archive.begin(), archive.end(), copy);
    OnGuestStack<SoundFileMap> files;
    (*files)["sounds"] = {"sounds", copy, u32(archive.size())};
    SoundInterface* sound = create_sound();
    for (auto _ : state) sound_manager_setup(sound->manager, files, "sounds");
    // The copy is freed after the sound, whose manager was set up from it.
    delete_node(sound);
    heap_b_free(copy);
}

void read_effect(benchmark::State& state) {
    WaveFile file = make_waves({{noise(1, 100, 32000)}, {noise(1, 100, 32000)}}, WaveStore(state.range(0)));
    // Reads the second wave, so that finding a later entry is part of the time. DoNotOptimize
    // keeps the unused result from being optimized away.
    for (auto _ : state) benchmark::DoNotOptimize(read_wave_sound(file.sounds, file.samples, 1));
}

void start_music(benchmark::State& state) {
    Bytes file = make_stream(noise(2, 30 * kSampleRate, kSampleRate));
    s16 heard[2 * 512];
    for (auto _ : state) {
        // Reading the stream's head is timed along with the start, the first 512 frames and the
        // stop.
        u32 voice = voice_start(read_stream(file));
        voice_set_volume(voice, 1, 0);
        mix(heard, 512);
        voice_stop(voice);
        mix(heard, 512);
    }
}

}  // namespace

BENCHMARK(mix_all_effects)->Arg(22050)->Arg(32000)->Arg(48000)->Unit(benchmark::kMillisecond);
BENCHMARK(mix_all_scores)->Arg(127)->Arg(115)->ArgName("release")->Unit(benchmark::kMillisecond);
BENCHMARK(load_large_archive)->Unit(benchmark::kMillisecond);
BENCHMARK(start_score)->Unit(benchmark::kNanosecond);
BENCHMARK(find_score_fault)->Unit(benchmark::kMicrosecond);
// DenseRange includes both ends, so this runs the WaveStore values 0 to 3.
BENCHMARK(read_effect)->DenseRange(0, 3)->ArgName("store")->Unit(benchmark::kNanosecond);
BENCHMARK(start_music)->Unit(benchmark::kMicrosecond);
