#include "runtime/audio/mixer.h"
#include "sample/sound_writer.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

namespace {

constexpr f64 kLoud = 12000;

f64 tone(f64 hz, f64 seconds) { return kLoud * std::sin(2 * std::numbers::pi * hz * seconds); }

// A tone on the left, another on the right. Half a second at its end is the loop, in which both fit.
struct Tones {
    Wave::Format format;
    u32 channels, rate;
    bool loops;
    f64 hz[2] = {440, 1000};

    Recording record() const {
        u32 begin = rate / 7, frames = begin + rate / 2;
        Recording recording{{}, format, rate, loops ? begin : Recording::kEnds};
        for (u32 channel = 0; channel < channels; ++channel) {
            recording.channels.emplace_back();
            for (u32 i = 0; i < frames; ++i)
                recording.channels[channel].push_back(s16(std::lrint(tone(hz[channel], f64(i) / rate))));
        }
        return recording;
    }
};

// How far what is heard is from the tones, in the place where they should be: a jump at a block or at the loop, or
// a place that is one sample off, would be ten times as far as the largest that is allowed.
void expect_tones(const Wave& wave, const Tones& tones, f64 pitch = 1) {
    constexpr f64 kAllowed[] = {150, 8, 120};  // what each format and the change of rate cost
    voice_set_volume(voice_start(wave), 1, 0);
    std::vector<s16> heard(2 * u32((tones.loops ? 3 : 0.64) * kSampleRate));
    mix(heard.data(), u32(heard.size() / 2));
    f64 side = tones.channels == 1 ? std::sqrt(0.5) : 1, largest = 0;
    for (u32 i = 100; i < heard.size(); ++i) {
        f64 hz = pitch * tones.hz[tones.channels == 1 ? 0 : i % 2];
        largest = std::max(largest, std::abs(heard[i] - side * tone(hz, f64(i / 2) / kSampleRate)));
    }
    EXPECT_LT(largest, kAllowed[tones.format]) << "format " << tones.format << ", " << tones.channels << " channels, "
                                               << tones.rate << " Hz, loop " << tones.loops;
    for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
    mix(heard.data(), kSampleRate / 10);
}

template<class F> void each_tones(std::initializer_list<u32> rates, F test) {
    for (Wave::Format format : {Wave::kBits8, Wave::kBits16, Wave::kAdpcm})
        for (u32 channels : {1, 2})
            for (u32 rate : rates)
                for (bool loops : {false, true}) test(Tones{format, channels, rate, loops});
}

const WaveEffect kOther{{{{1, 2, 3}}}};

}  // namespace

TEST(SoundFiles, TonesComeOutOfStreamsAsTheyWentIn) {
    each_tones({16000, 22050, 32000, 48000}, [](const Tones& tones) {
        Bytes file = make_stream(tones.record());
        expect_tones(read_stream(file), tones);
    });
}

TEST(SoundFiles, TonesComeOutOfWavesAsTheyWentIn) {
    for (WaveStore store : {WaveStore::kOffsets, WaveStore::kBlockOffsets, WaveStore::kReferences, WaveStore::kArchive})
        each_tones({24000}, [&](const Tones& tones) {
            WaveFile file = make_waves({kOther, {tones.record(), 127, 64, 0.75f}, kOther}, store);
            expect_tones(read_wave_sound(file.sounds, file.samples, 1), tones, 0.75);
        });
}

TEST(SoundFiles, VolumesAndPansAreFollowed) {
    struct {
        u8 volume, pan;
        f32 left, right;
    } cases[] = {{127, 64, 0.7071f, 0.7071f}, {127, 0, 1, 0}, {127, 127, 0, 1}, {0, 64, 0, 0}, {64, 0, 0.5039f, 0},
                 {127, 22, 0.9129f, 0.4082f}};
    for (auto& c : cases) {
        WaveFile file = make_waves({{{{{1, 2, 3}}}, c.volume, c.pan}});
        Wave wave = read_wave_sound(file.sounds, file.samples, 0);
        EXPECT_NEAR(wave.channels[0].left, c.left, 0.001) << int(c.pan);
        EXPECT_NEAR(wave.channels[0].right, c.right, 0.001) << int(c.pan);
    }
}

// Whatever can be read from a damaged file can also be played.
TEST(SoundFiles, DamagedFilesAreNeverReadBeyondTheirEnd) {
    auto play = [](auto read) {
        try {
            voice_set_volume(voice_start(read()), 1, 0);
        } catch (const Unreadable&) {
            return;
        }
        std::vector<s16> heard(2 * 3000);
        mix(heard.data(), 3000);
        for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
        mix(heard.data(), 3000);
    };
    auto bytes = [](const std::string& text) {
        return SoundBytes(reinterpret_cast<const u8*>(text.data()), text.size());
    };
    for (Wave::Format format : {Wave::kBits16, Wave::kAdpcm}) {
        Recording recording{{std::vector<s16>(500, 1000), std::vector<s16>(500, -1000)}, format, 32000, 100};
        Bytes stream = make_stream(recording);
        each_damaged({stream.begin(), stream.end()},
                     [&](const std::string& damaged) { play([&] { return read_stream(bytes(damaged)); }); });
        for (WaveStore store : {WaveStore::kOffsets, WaveStore::kArchive}) {
            WaveFile waves = make_waves({{recording}}, store);
            each_damaged({waves.sounds.begin(), waves.sounds.end()}, [&](const std::string& damaged) {
                play([&] { return read_wave_sound(bytes(damaged), waves.samples, 0); });
            });
            each_damaged({waves.samples.begin(), waves.samples.end()}, [&](const std::string& damaged) {
                play([&] { return read_wave_sound(waves.sounds, bytes(damaged), 0); });
            });
        }
    }
}
