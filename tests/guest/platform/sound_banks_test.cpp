/*
 * Plays written scores through the mixer and checks by frequency analysis that the expected tones,
 * and nothing else, are heard. A case's ScoreWriter and the shared instruments go through
 * make_scores() and read() to a Score, which a voice plays into a stereo buffer. expect_moments()
 * then cuts pieces out of that buffer and lets measure() split them into tones and a rest. The
 * mixer's voices are shared state, so a case stops its voice and mixes on until it has ended.
 */
#include "runtime/audio/mixer.h"
#include "runtime/audio/score_player.h"
#include "sample/sound_writer.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>

namespace {

constexpr f64 kLoud = 8000, kHalf = std::numbers::sqrt2 / 2;  // each side's part of what stands in the middle
constexpr u32 kTicks = 100;                                   // in a second, at this tempo
constexpr s16 kTempo = 125;

// Equal temperament with key 69 at 440 Hz: twelve keys more double it, so 81 gives 880 Hz and 60
// about 261.6 Hz.
f64 hz_of(f64 key) { return 440 * std::exp2((key - 69) / 12); }

// A pure tone, which sounds as it is at its key. It is a loop of one wave's length or lasts for a while.
WaveEffect tone(u8 key, f64 seconds = 0, f64 loudness = 1) {
    constexpr u32 kLength = 64;
    // One wave is 64 frames, so this rate makes the recording sound at its key's pitch when played
    // unchanged: key 69 needs 440 * 64 = 28160 Hz.
    u32 rate = u32(std::lrint(hz_of(key) * kLength));
    // A looped tone has 192 frames and goes back to frame 64. The loop thus holds whole waves and
    // its join can't be heard as a jump, which measure() would count as rest.
    u32 frames = seconds > 0 ? u32(seconds * rate) : 3 * kLength;
    std::vector<s16> samples(frames);
    for (u32 i = 0; i < frames; ++i)
        samples[i] = s16(std::lrint(kLoud * loudness * std::sin(2 * std::numbers::pi * i / kLength)));
    WaveEffect effect{{{samples}, Wave::kBits16, rate, seconds > 0 ? Recording::kEnds : kLength}};
    effect.key = key;
    return effect;
}

WaveEffect with(WaveEffect effect, Course course) {
    effect.course = course;
    return effect;
}

// These are indexes into the list of instruments(), so both must keep the same order; kNumbers is
// the count of its entries.
enum Instrument { kOrgan, kBell, kBrass, kZones, kDrums, kShort, kNumbers };

const std::vector<InstrumentParts>& instruments() {
    static const std::vector<InstrumentParts> all{
        {{tone(69)}},
        {{with(tone(69), {127, 110, 0, 110, 0})}},
        {{with(tone(69), {100, 120, 90, 115, 10})}},
        // Softer ones tell which part plays.
        {{tone(60, 0, 1), 59}, {tone(60, 0, 0.5), 72, 63}, {tone(60, 0, 0.25), 72}, {tone(60, 0, 0.125)}},
        {{tone(36, 0.1), 36, 127, true}, {tone(48, 0.2), 37, 127, true}, {tone(60, 0.3), 38}},
        {{tone(69, 0.25)}},
    };
    return all;
}

// What must be heard from one time to another: tones of these keys and nothing else.
struct Tone {
    f64 key;
    f64 left = kHalf, right = kHalf;  // of the tone's own loudness
};
// Moments keep a tick's distance from where notes change, since a piece that held the end of one
// note and the start of the next would fit neither.
struct Moment {
    f64 from, until;  // ticks
    std::vector<Tone> tones;
};

struct Case {
    const char* name;
    ScoreWriter score;
    std::vector<Moment> moments;
    f64 end;  // ticks; 0: it goes on
};

Score read(const ScoreFile& file, u32 number = 0) {
    u32 room = kMostNotes;
    InstrumentBank bank = read_bank(file.bank.sounds, file.bank.samples, room);
    EXPECT_EQ(bank.fault, "");
    return {read_commands(file.scores), file.starts[number], bank.instruments};
}

// Takes the tones out of what is heard on one side -> how loud each one was, and last what is left.
std::vector<f64> measure(std::vector<f64> heard, const std::vector<Tone>& tones) {
    // Tones of different pitch still overlap a little in a piece of finite length, so a single
    // pass would credit part of one to another. Each round therefore measures what the earlier
    // ones left, adds it to the tone's sum and takes it out of the signal.
    std::vector<std::complex<f64>> found(tones.size());
    for (int round = 0; round < 10; ++round)
        for (std::size_t i = 0; i < tones.size(); ++i) {
            f64 turn = 2 * std::numbers::pi * hz_of(tones[i].key) / kSampleRate;
            std::complex<f64> more = 0;
            for (std::size_t at = 0; at < heard.size(); ++at) more += heard[at] * std::polar(1.0, -turn * f64(at));
            // A real wave gives half its strength to the positive frequency, hence the 2: a sine
            // of amplitude 0.7 is found as 0.7. An empty piece would divide by zero, so a moment
            // must last.
            more *= 2 / f64(heard.size());
            found[i] += more;
            for (std::size_t at = 0; at < heard.size(); ++at)
                heard[at] -= std::real(more * std::polar(1.0, turn * f64(at)));
        }
    std::vector<f64> result;
    for (auto part : found) result.push_back(std::abs(part));
    f64 rest = 0;
    for (f64 sample : heard) rest += sample * sample;
    // The amplitude that a single sine with the power of the rest would have, which makes it
    // comparable with the tones. With no tones to take out it measures the silence itself.
    result.push_back(std::sqrt(2 * rest / f64(heard.size())));
    return result;
}

void expect_moments(const Case& c, const std::vector<s16>& heard) {
    for (const Moment& moment : c.moments) {
        u32 from = u32(moment.from * kSampleRate / kTicks), until = u32(moment.until * kSampleRate / kTicks);
        for (f64 Tone::*side : {&Tone::left, &Tone::right}) {
            std::vector<f64> part;
            // Left and right samples alternate. Dividing by kLoud makes a full tone 1, so one in
            // the middle is expected as 0.7071 on both sides.
            for (u32 i = from; i < until; ++i) part.push_back(heard[2 * i + (side == &Tone::right)] / kLoud);
            std::vector<f64> found = measure(part, moment.tones);
            for (std::size_t i = 0; i < moment.tones.size(); ++i)
                EXPECT_NEAR(found[i], moment.tones[i].*side, 0.02)
                    << c.name << " at " << moment.from << ", key " << moment.tones[i].key;
            EXPECT_LT(found.back(), 0.03) << c.name << " at " << moment.from;
        }
    }
}

}  // namespace

TEST(Scores, AreHeardAsTheyAreWritten) {
    auto score = [] { return ScoreWriter().tempo(kTempo); };
    const Case cases[] = {
        {"a scale", score().notes("C4 E4 G4 . C5", 20),
         {{1, 19, {{60}}}, {21, 39, {{64}}}, {41, 59, {{67}}}, {61, 79, {}}, {81, 99, {{72}}}}, 100},
    };
    for (const Case& c : cases) {
        ScoreFile file = make_scores({c.score}, instruments());
        EXPECT_EQ(ScorePlayer::find_fault(read(file)), "") << c.name;
        u32 voice = voice_start(read(file));
        voice_set_volume(voice, 1, 0);
        // Three seconds are 300 ticks, far beyond the 100 of the scale, so its end falls within
        // the buffer.
        std::vector<s16> heard(2 * 3 * kSampleRate);
        f64 end = 0;
        for (u32 i = 0; i < heard.size() / 2; i += 320) {
            mix(&heard[2 * i], 320);
            // Keeps the first block after which the voice has ended. The + 1 counts that block too
            // and keeps the result apart from 0, which means that it still plays. A block of 320
            // frames is one tick at 32000 frames a second.
            if (!end && !voice_active(voice)) end = i / 320 + 1;
        }
        EXPECT_NEAR(end, c.end, 2) << c.name;
        expect_moments(c, heard);
        voice_stop(voice);
        mix(heard.data(), kSampleRate / 2);
        EXPECT_FALSE(voice_active(voice)) << c.name;
    }
}
