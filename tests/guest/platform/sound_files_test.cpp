/*
 * Writes known tones into streams, waves and banks, reads them back and compares what the mixer
 * plays with the same sine, sample by sample. Tones describes and records a signal, each_tones()
 * goes through the formats, channels and loops, and expect_tones() plays and compares. Further
 * tests change single fields of the written files, check volumes and envelopes, or play damaged
 * files. Voices are shared by the whole process, so the helpers leave none playing for the next
 * comparison.
 */
#include "runtime/audio/mixer.h"
#include "sample/sound_writer.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

namespace {

constexpr f64 kLoud = 12000;

// Used for recording as well as for the expectation, so a shift in time shows as an error and not
// just a wrong pitch.
f64 tone(f64 hz, f64 seconds) { return kLoud * std::sin(2 * std::numbers::pi * hz * seconds); }

// A tone on the left, another on the right. Half a second at its end is the loop, in which both fit.
struct Tones {
    Wave::Format format;
    u32 channels, rate;
    bool loops;
    f64 hz[2] = {440, 1000};

    Recording record() const {
        // Half a second holds 220 waves of 440 Hz and 500 of 1000 Hz, so the loop joins without a
        // jump. This needs an even rate: 22050 gives a start at 3150 and a loop of 11025 frames.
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
    // Indexed by the format's value. In 8 bits a step is 256 of the 16-bit range, so rounding
    // alone can cost 128 of the 150.
    constexpr f64 kAllowed[] = {150, 8, 120};  // what each format and the change of rate cost
    voice_set_volume(voice_start(wave), 1, 0);
    // A recording lasts 1/7 + 1/2 = 0.643 seconds, so one without a loop is heard until just
    // before its end. Three seconds go through a loop several times.
    std::vector<s16> heard(2 * u32((tones.loops ? 3 : 0.64) * kSampleRate));
    mix(heard.data(), u32(heard.size() / 2));
    // A single channel is spread over both sides at equal power, 0.7071 each, while two channels
    // keep their full level on their own side.
    f64 side = tones.channels == 1 ? std::sqrt(0.5) : 1, largest = 0;
    // The index counts both sides, so the comparison starts at frame 50; even places are left, odd
    // ones right.
    for (u32 i = 100; i < heard.size(); ++i) {
        f64 hz = pitch * tones.hz[tones.channels == 1 ? 0 : i % 2];
        largest = std::max(largest, std::abs(heard[i] - side * tone(hz, f64(i / 2) / kSampleRate)));
    }
    EXPECT_LT(largest, kAllowed[tones.format]) << "format " << tones.format << ", " << tones.channels << " channels, "
                                               << tones.rate << " Hz, loop " << tones.loops;
    // The number of the started voice wasn't kept, so all are stopped, and a tenth of a second
    // lets them fade before the next comparison.
    for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
    mix(heard.data(), kSampleRate / 10);
}

template<class F> void each_tones(std::initializer_list<u32> rates, F test) {
    for (Wave::Format format : {Wave::kBits8, Wave::kBits16, Wave::kAdpcm})
        for (u32 channels : {1, 2})
            for (u32 rate : rates)
                for (bool loops : {false, true}) test(Tones{format, channels, rate, loops});
}

// A neighbor for the sound under test: with it, a wrong index or offset would lead to other
// samples.
const WaveEffect kOther{{{{1, 2, 3}}}};

}  // namespace

TEST(SoundFiles, TonesComeOutOfStreamsAsTheyWentIn) {
    each_tones({16000, 22050, 32000, 48000}, [](const Tones& tones) {
        Bytes file = make_stream(tones.record());
        expect_tones(read_stream(file), tones);
    });
}

TEST(SoundFiles, AStreamsLoopMayEndBeforeItsLastBlocks) {
    each_tones({32000}, [](const Tones& tones) {
        // Without a loop there is no loop end to move.
        if (!tones.loops) return;
        Recording recording = tones.record();
        u32 end = u32(recording.channels[0].size());
        // The added samples go on as the loop would. At 32000 Hz it has 16000, so 15000 can be
        // copied from its start without running past it.
        for (auto& channel : recording.channels)
            for (u32 i = 0; i < 15000; ++i) channel.push_back(channel[recording.loop_start + i]);
        Bytes file = make_stream(recording);
        SoundBlock head = sound_block(file, sound_magic("HEAD"));
        // Puts the old end, 20571, back into the head. If it were ignored, the loop would last
        // 31000 samples, or 426.25 waves of 440 Hz, and the jump would exceed what expect_tones()
        // allows.
        const_cast<be_u32&>(head.follow<StreamInfo>(head.at<StreamHead>(0).stream).format.end) = end;
        expect_tones(read_stream(file), tones);
    });
}

TEST(SoundFiles, TonesComeOutOfWavesAndInstrumentsAsTheyWentIn) {
    for (WaveStore store : {WaveStore::kOffsets, WaveStore::kBlockOffsets, WaveStore::kReferences, WaveStore::kArchive,
                            WaveStore::kPaddedArchive})
        each_tones({24000}, [&](const Tones& tones) {
            // The pitch of 0.75 is part of the file, so 440 Hz must be heard as 330 Hz, from a
            // wave as well as from an instrument.
            WaveEffect effect{tones.record(), 127, 64, 0.75f};
            WaveFile file = make_waves({kOther, effect, kOther}, store);
            expect_tones(read_wave_sound(file.sounds, file.samples, 1), tones, 0.75);
            file = make_bank({{{kOther}}, {{effect}}}, store);
            BankRoom room;
            InstrumentBank bank = read_bank(file.sounds, file.samples, room);
            Wave wave = bank.bank->instruments[1][0].wave;
            // The wave of an instrument is given its sides here, for the middle, so that it can be
            // played by itself like the one above.
            wave.volume = wave.sides(64);
            expect_tones(wave, tones, 0.75);
        });
}

// Volume is linear: 64 of 127 gives 0.5039. The squares of the sides add up to the square of the
// volume: the expected values for pan 22 are sqrt(105 / 126) = 0.9129 and sqrt(21 / 126) = 0.4082.
TEST(SoundFiles, VolumesAndPansAreFollowed) {
    struct {
        u8 volume, pan;
        f32 left, right;
    } cases[] = {{127, 64, 0.7071f, 0.7071f}, {127, 0, 1, 0}, {127, 127, 0, 1}, {0, 64, 0, 0}, {64, 0, 0.5039f, 0},
                 {127, 22, 0.9129f, 0.4082f}};
    for (auto& c : cases) {
        WaveFile file = make_waves({{{{{1, 2, 3}}}, c.volume, c.pan}});
        Wave wave = read_wave_sound(file.sounds, file.samples, 0);
        EXPECT_NEAR(wave.volume.left, c.left, 0.001) << int(c.pan);
        EXPECT_NEAR(wave.volume.right, c.right, 0.001) << int(c.pan);
    }
}

// Files may name the last sample, the place behind it, or a rounded one. Where the data end there, or the next channel
// begins, that tells.
TEST(SoundFiles, AnEndBehindTheLastSampleIsFollowedToo) {
    for (u32 channels : {1, 2})
        for (u32 behind : {1, 4}) {
            Tones tones{Wave::kBits16, channels, 22400, true};  // at this rate no padding lies between the channels
            WaveFile file = make_waves({{tones.record()}, kOther});
            SoundBlock waves = sound_block(file.sounds, sound_magic("WAVE"));
            auto& end = const_cast<be_u32&>(waves.at<WaveInfo>(waves.at<be_u32>(4)).format.end);
            // With one channel the data are cut right behind the last sample, so that their end
            // tells. That drops the samples of kOther, which isn't played. With two channels the
            // start of the second one tells instead.
            if (channels == 1) file.samples.resize(2 * (end + 1));
            end = end + behind;
            expect_tones(read_wave_sound(file.sounds, file.samples, 0), tones);
        }
}

TEST(SoundFiles, AWavesKeyChangesItsPitch) {
    Tones tones{Wave::kBits16, 1, 24000, true};
    struct {
        u8 key;
        f64 pitch;
    } cases[] = {{60, 1}, {72, 0.5}, {48, 2}, {0, 1}};  // with the last one it couldn't be played
    // The pitch is 2 to the power of (60 - key) / 12, so key 72 halves it and 48 doubles it. Key 0
    // would ask for 32 times the rate and is expected to leave the pitch as it is.
    for (auto& c : cases) {
        WaveFile file = make_waves({{tones.record(), 127, 64, 1, {}, c.key}});
        expect_tones(read_wave_sound(file.sounds, file.samples, 0), tones, c.pitch);
    }
}

TEST(SoundFiles, AWaveFollowsItsNotesEnvelope) {
    constexpr s16 kLevel = 10000;
    constexpr u32 kMillisecond = kSampleRate / 1000;
    struct {
        Envelope envelope;
        struct {
            u32 time;
            f64 decibels;
        } heard[4];  // at a time in milliseconds; it is stopped at the 600th
    } cases[] = {{{127, 127, 127, 127, 0}, {{0, 0}, {590, 0}, {606, -99}, {700, -99}}},
                 {{70, 110, 64, 115, 19}, {{60, -1.83}, {250, 0}, {320, -4.5}, {640, -16.3}}},
                 {{0, 0, 0, 0, 0}, {{0, 0}, {100, 0}, {590, 0}, {610, -99}}},  // it has none
                 {{127, 127, 0, 127, 0}, {{0, 0}, {100, 0}, {590, 0}, {610, -99}}}};
    for (auto& c : cases) {
        // A constant sample in an endless loop, all on the left, makes the output the envelope
        // itself. At -4.5 decibels 10000 becomes about 5957, and at -99 practically 0; the check
        // allows 300 either way.
        WaveFile file =
            make_waves({{{{std::vector<s16>(100, kLevel)}, Wave::kBits16, kSampleRate, 0}, 127, 0, 1, c.envelope}});
        u32 voice = voice_start(read_wave_sound(file.sounds, file.samples, 0));
        voice_set_volume(voice, 1, 0);
        std::vector<s16> heard(2 * 1000 * kMillisecond);
        // Mixing in two parts puts the stop exactly at the 600th millisecond.
        mix(heard.data(), 600 * kMillisecond);
        voice_stop(voice);
        mix(&heard[2 * 600 * kMillisecond], 400 * kMillisecond);
        for (auto& [time, decibels] : c.heard)
            EXPECT_NEAR(heard[2 * time * kMillisecond], kLevel * std::pow(10, decibels / 20), 0.03 * kLevel) << time;
        EXPECT_FALSE(voice_active(voice));
    }
}

// Whatever can be read from a damaged file can also be played.
TEST(SoundFiles, DamagedFilesAreNeverReadBeyondTheirEnd) {
    auto play = [](auto read) {
        try {
            voice_set_volume(voice_start(read()), 1, 0);
        } catch (const Unreadable&) {
            // Refusing a damaged file is as good a result as playing it.
            return;
        }
        // 3000 frames are far more than the recording's 500, so an intact file is played through
        // its loop as well.
        std::vector<s16> heard(2 * 3000);
        mix(heard.data(), 3000);
        // This counts on the sound having got voice 0, so the voice is played to its end before
        // the next file is started.
        voice_stop(0);
        while (voice_active(0)) mix(heard.data(), 3000);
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
            // The descriptions and the samples are damaged in turn, while the other part stays
            // whole.
            each_damaged({waves.sounds.begin(), waves.sounds.end()}, [&](const std::string& damaged) {
                play([&] { return read_wave_sound(bytes(damaged), waves.samples, 0); });
            });
            each_damaged({waves.samples.begin(), waves.samples.end()}, [&](const std::string& damaged) {
                play([&] { return read_wave_sound(waves.sounds, bytes(damaged), 0); });
            });
        }
    }
}
