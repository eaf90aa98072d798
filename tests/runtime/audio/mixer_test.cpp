/*
 * Voices are started on short made-up waves, and the tests look at the samples that mix gives
 * back, above all at volumes, fades and loops. The mixer's voices are shared by all tests, so the
 * fixture notes those it starts, and TearDown stops them and mixes on until they are free.
 */
#include "runtime/audio/mixer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

namespace {

// Samples of 16 bits at the output's rate, the same on both sides.
Wave plain(const std::vector<be_s16>& samples, u32 loop_start) {
    // The wave only points at the samples, so the vector must live as long as the voice plays. A
    // loop_start at the end means no loop.
    u32 frames = u32(samples.size());
    auto* data = reinterpret_cast<const u8*>(samples.data());
    return {Wave::kBits16, kSampleRate, frames, loop_start, frames, 0, 1, {{data, data}}};
}

// A level tone shows every jump in volume.
class Mixer : public testing::Test {
protected:
    static constexpr s16 kLevel = 10000;
    std::vector<be_s16> level = std::vector<be_s16>(1000, be_s16(kLevel));
    std::vector<be_s16> few{1, 2, 3, 4, 5};
    std::vector<u32> started;

    u32 start(const Wave& wave, f32 volume = 1) {
        u32 voice = voice_start(wave);
        voice_set_volume(voice, volume, 0);
        started.push_back(voice);
        return voice;
    }
    u32 start_level() { return start(plain(level, 0)); }

    static std::vector<s16> left(u32 frames) {
        std::vector<s16> both(2 * frames), one(frames);
        mix(both.data(), frames);
        for (u32 i = 0; i < frames; ++i) one[i] = both[2 * i];
        return one;
    }
    static int largest_step(const std::vector<s16>& samples) {
        int step = 0;
        for (std::size_t i = 1; i < samples.size(); ++i) step = std::max(step, std::abs(samples[i] - samples[i - 1]));
        return step;
    }

    void TearDown() override {
        for (u32 voice : started) voice_stop(voice);
        // A stopped voice fades out while it is mixed, so it is free only after some more frames.
        left(kSampleRate / 10);
        for (u32 voice : started) EXPECT_FALSE(voice_active(voice));
    }
};

}  // namespace

TEST_F(Mixer, AVoiceWaitsForItsFirstVolumeAndThenPlaysFromItsStart) {
    std::vector<be_s16> ramp(300);
    for (int i = 0; i < 300; ++i) ramp[i] = s16(100 * i);
    u32 voice = voice_start(plain(ramp, 300));
    EXPECT_EQ(left(700), std::vector<s16>(700));
    voice_set_volume(voice, 0.5f, 0);
    auto heard = left(700);
    for (int i = 0; i < 300; ++i) ASSERT_EQ(heard[i], 50 * i);
    EXPECT_EQ(heard[300], 0);
    EXPECT_FALSE(voice_active(voice));
}

TEST_F(Mixer, AFadeIsEvenAndTakesItsTime) {
    u32 voice = start_level();
    EXPECT_EQ(left(1000).back(), kLevel);
    voice_set_volume(voice, 0, kSampleRate / 2);
    auto fade = left(kSampleRate);
    EXPECT_NEAR(fade[kSampleRate / 4], kLevel / 2, 5);
    // A fade in coarse stages would show as larger steps.
    EXPECT_LE(largest_step(fade), 2);
    EXPECT_GT(fade[kSampleRate / 2 - 50], 0);
    EXPECT_EQ(fade[kSampleRate / 2], 0);
    EXPECT_TRUE(voice_active(voice));  // unheard, it goes on
}

TEST_F(Mixer, NothingClicks) {
    u32 voice = start_level();
    std::vector<s16> all;
    auto listen = [&] {
        auto part = left(700);
        // The parts are joined, so a jump between two calls of mix counts too.
        all.insert(all.end(), part.begin(), part.end());
        return part.back();
    };
    EXPECT_EQ(listen(), kLevel);
    voice_set_volume(voice, 0.3f, 0);
    EXPECT_EQ(listen(), 3000);
    voice_pause(voice, true);
    EXPECT_EQ(listen(), 0);
    EXPECT_TRUE(voice_active(voice));
    voice_pause(voice, false);
    EXPECT_EQ(listen(), 3000);
    voice_stop(voice);
    EXPECT_EQ(listen(), 0);
    EXPECT_FALSE(voice_active(voice));
    voice_stop(start_level());
    EXPECT_EQ(listen(), 0);
    EXPECT_LT(largest_step(all), kLevel / 100);
}

TEST_F(Mixer, LoopsGoOnAtTheirSecondBeginning) {
    start(plain(few, 2));
    // After the 5 it goes back to index 2, where the 3 is.
    EXPECT_EQ(left(9), (std::vector<s16>{1, 2, 3, 4, 5, 3, 4, 5, 3}));
}

TEST_F(Mixer, ManyVoicesBendInsteadOfWrappingAround) {
    for (int i = 0; i < 8; ++i) {
        start_level();
        s16 loud = left(10).back();
        // Three voices add up to 30000 and eight to 80000, more than 16 bits hold; wrapped around,
        // the sum would fall below the bound.
        EXPECT_GE(loud, std::min((i + 1) * kLevel, 26000));
    }
}

TEST_F(Mixer, VoicesRunOutAndComeBack) {
    for (u32 i = 0; i < kVoices; ++i) start_level();
    EXPECT_EQ(voice_start(plain(level, 0)), kNoVoice);
    voice_stop(started[7]);
    // The stopped voice must fade out first; it is then the only free one, so its number comes
    // back.
    left(1000);
    EXPECT_EQ(start_level(), started[7]);
}
