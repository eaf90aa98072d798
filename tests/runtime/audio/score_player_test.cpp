/*
 * Scores written with ScoreWriter are turned into a file, read back and played as voices of the
 * mixer. The tests take the expected tones out of the mixed samples and ask that each has the
 * right loudness and that next to nothing is left. The instruments are pure sine tones, so keys
 * and loudness can be measured. Other tests check the faults that find_fault names, mix in parts
 * of different sizes, steer voices while a second thread mixes, and play damaged files and random
 * commands.
 */
#include "runtime/audio/score_player.h"
#include "runtime/audio/mixer.h"
#include "sample/sound_writer.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <complex>
#include <numbers>
#include <thread>

namespace {

constexpr f64 kLoud = 8000, kHalf = std::numbers::sqrt2 / 2;  // each side's part of what stands in the middle
constexpr u32 kTicks = 100;                                   // in a second, at this tempo
// With 48 ticks to a quarter, 125 quarters a minute are 125 * 48 / 60 = 100 ticks a second.
constexpr s16 kTempo = 125;

f64 hz_of(f64 key) { return 440 * std::exp2((key - 69) / 12); }

// A pure tone, which sounds as it is at its key. It is a loop of one wave's length or lasts for a while.
WaveEffect tone(u8 key, f64 seconds = 0, f64 loudness = 1) {
    constexpr u32 kLength = 64;
    // One wave takes 64 samples, so the rate sets the pitch: key 69 needs 440 * 64 = 28160 samples
    // a second.
    u32 rate = u32(std::lrint(hz_of(key) * kLength));
    // The looped tone holds three whole waves and goes back to sample 64, where a wave begins, so
    // the sine joins itself without a jump. One of 0.25 seconds at key 69 has 7040 samples and
    // ends.
    u32 frames = seconds > 0 ? u32(seconds * rate) : 3 * kLength;
    std::vector<s16> samples(frames);
    for (u32 i = 0; i < frames; ++i)
        samples[i] = s16(std::lrint(kLoud * loudness * std::sin(2 * std::numbers::pi * i / kLength)));
    WaveEffect effect{{{samples}, Wave::kBits16, rate, seconds > 0 ? Recording::kEnds : kLength}};
    effect.key = key;
    return effect;
}

WaveEffect with(WaveEffect effect, Envelope envelope) {
    effect.envelope = envelope;
    return effect;
}

// The order is that of instruments(), since scores choose by number. kNumbers is one more than the
// last, so it serves as an instrument that isn't there.
enum Instrument { kOrgan, kBell, kZones, kDrums, kShort, kNumbers };

constexpr u8 kRelease = 110, kDecay = 110;  // 3 decibels in 4 ticks

const std::vector<InstrumentParts>& instruments() {
    // In kZones the first part whose highest key and highest velocity fit is the one that plays:
    // key 60 at velocity 63 takes the second part, at half loudness, and key 72 at velocity 64 the
    // third, at a quarter. Key 73 is left for the last.
    static const std::vector<InstrumentParts> all{
        {{tone(69)}},
        {{with(tone(69), {70, kDecay, 64, kRelease, 39})}},
        // Softer ones tell which part plays.
        {{tone(60, 0, 1), 59}, {tone(60, 0, 0.5), 72, 63}, {tone(60, 0, 0.25), 72}, {tone(60, 0, 0.125)}},
        {{tone(36, 0.1), 36, 127, true},
         {tone(37, 0.2), 37, 127, true},
         {tone(38, 0.3), 38},
         {tone(39), 39, 127, true}},
        {{tone(69, 0.25)}},
    };
    return all;
}

// What must be heard from one time to another: tones of these keys and nothing else.
struct Tone {
    f64 key;
    f64 left = kHalf, right = kHalf;  // of the tone's own loudness
};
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
    BankRoom room;
    InstrumentBank bank = read_bank(file.bank.sounds, file.bank.samples, room);
    EXPECT_EQ(bank.fault, "");
    return {read_commands(file.scores), file.starts[number], bank.bank};
}

// Takes the tones out of what is heard on one side -> how loud each one was, and last what is left.
std::vector<f64> measure(std::vector<f64> heard, const std::vector<Tone>& tones) {
    std::vector<std::complex<f64>> found(tones.size());
    // Tones in a short moment aren't quite independent: a part of one is found in the next. So
    // each round measures what the earlier ones left and adds it to the sum, which brings the
    // estimates closer.
    for (int round = 0; round < 5; ++round)
        for (std::size_t i = 0; i < tones.size(); ++i) {
            f64 turn = 2 * std::numbers::pi * hz_of(tones[i].key) / kSampleRate;
            std::complex<f64> more = 0;
            // A sine of loudness 0.7 adds up to about 0.35 for each sample against a turning
            // pointer of its own frequency, so the sum times 2 / size gives 0.7. The complex
            // number keeps the phase, which the subtraction needs.
            for (std::size_t at = 0; at < heard.size(); ++at) more += heard[at] * std::polar(1.0, -turn * f64(at));
            more *= 2 / f64(heard.size());
            found[i] += more;
            for (std::size_t at = 0; at < heard.size(); ++at)
                heard[at] -= std::real(more * std::polar(1.0, turn * f64(at)));
        }
    std::vector<f64> result;
    for (auto part : found) result.push_back(std::abs(part));
    f64 rest = 0;
    for (f64 sample : heard) rest += sample * sample;
    // The loudness that a single sine with the power of the rest would have, so it can be held
    // against the tones' own numbers.
    result.push_back(std::sqrt(2 * rest / f64(heard.size())));
    return result;
}

void expect_moments(const Case& c, const std::vector<s16>& heard) {
    for (const Moment& moment : c.moments) {
        // Ticks become frames. A moment of 1 to 19 for a note of 20 ticks leaves out the borders,
        // where one sound fades into another.
        u32 from = u32(moment.from * kSampleRate / kTicks), until = u32(moment.until * kSampleRate / kTicks);
        for (f64 Tone::*side : {&Tone::left, &Tone::right}) {
            std::vector<f64> part;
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

// A slide from 60 to 72 over 40 ticks is at 60 + 12 * 10 / 40 = 63 after 10, and a bend of -64
// with a range of 4 lowers key 60 by 4 * 64 / 128 to 58. With the variables, 10 * 2 = 20 is not
// more than 20, so key 60 is skipped, but it is at most 20, so key 64 plays. Key 67 then lasts 20
// ticks, and the bend takes 20 as well: key 72 rises by 2 * 127 / 128 to 73.984.
TEST(Scores, AreHeardAsTheyAreWritten) {
    // The tempo takes three bytes at the head of a score, as a note does, which is why the jump to
    // 6 lands behind the first note.
    auto score = [] { return ScoreWriter().tempo(kTempo); };
    auto part = [] { return ScoreWriter(); };
    // How loud each side is after so many ticks of a fall by 0.75 decibels a tick, starting at
    // from of the full loudness: after 10 ticks 0.7071 * 10 ^ (-7.5 / 20), about 0.298.
    auto falling = [](f64 ticks, f64 from = 1) { return kHalf * from * std::pow(10, -0.75 * ticks / 20); };
    // For tones in the middle that aren't at full loudness. Velocities and volumes count squared:
    // 64 gives (64 / 127) ^ 2 = 0.254 and 90 gives 0.502 of it.
    auto both = [](f64 key, f64 loudness) { return Tone{key, loudness, loudness}; };
    using C = Command;
    // clang-format off
    const Case cases[] = {
        {"a scale", score().notes("C4 E4 G4 . C5", 20),
         {{1, 19, {{60}}}, {21, 39, {{64}}}, {41, 59, {{67}}}, {61, 79, {}}, {81, 99, {{72}}}}, 100},
        {"a chord on three tracks", score().track(1, part().wait(20).note(64, 30)).track(2, part().note(67, 40)).note(60, 60),
         {{1, 19, {{60}, {67}}}, {21, 39, {{60}, {64}, {67}}}, {41, 49, {{60}, {64}}}, {51, 59, {{60}}}}, 60},
        {"a chord on one", score().chord("C4 E4 G4", 30).note(72, 10), {{1, 29, {{60}, {64}, {67}}}, {31, 39, {{72}}}}, 40},
        {"a loop", score().loop(3, part().notes("C4 .", 10)).note(67, 10),
         {{1, 9, {{60}}}, {11, 19, {}}, {41, 49, {{60}}}, {51, 59, {}}, {61, 69, {{67}}}}, 70},
        {"a loop without an end", score().loop(0, part().notes("C4 E4", 10)), {{281, 289, {{60}}}, {291, 299, {{64}}}}, 0},
        {"a loop in a loop", score().loop(2, part().loop(2, part().note(60, 10)).note(64, 10)),
         {{1, 9, {{60}}}, {11, 19, {{60}}}, {21, 29, {{64}}}, {31, 39, {{60}}}, {51, 59, {{64}}}}, 60},
        {"a call in a call", score().call(part().note(60, 10).call(part().note(64, 10)).note(67, 10)).note(72, 10),
         {{1, 9, {{60}}}, {11, 19, {{64}}}, {21, 29, {{67}}}, {31, 39, {{72}}}}, 40},
        {"a call in a loop", score().loop(2, part().call(part().note(60, 10)).note(64, 10)),
         {{1, 9, {{60}}}, {11, 19, {{64}}}, {21, 29, {{60}}}, {31, 39, {{64}}}}, 40},
        {"a jump behind the first note", score().notes("C4 E4 .", 10).add({C::kJump, 0, 0, 6}),
         {{1, 9, {{60}}}, {11, 19, {{64}}}, {21, 29, {}}, {271, 279, {{64}}}, {281, 289, {}}}, 0},
        {"its time", score().tempo(2 * kTempo).note(60, 20).set(C::kTicksPerQuarter, 24).note(64, 20),
         {{1, 9, {{60}}}, {11, 29, {{64}}}}, 30},

        {"a slide over the note's length", score().set(C::kSlideFrom, 60).note(72, 40).note(60, 40),
         {{9.5, 10.5, {{63}}}, {29.5, 30.5, {{69}}}, {69.5, 70.5, {{63}}}}, 80},
        {"a slide in its own time", score().set(C::kSlideTime, 16).set(C::kSlideFrom, 72).note(60, 80),
         {{23.5, 24.5, {{66}}}, {50, 79, {{60}}}}, 80},
        {"a slide to what is transposed", score().note(60, 10).set(C::kSlides, 1).set(C::kTranspose, 12).note(60, 40),
         {{1, 9, {{60}}}, {19.5, 20.5, {{63}}}, {39.5, 40.5, {{69}}}}, 50},
        {"a sweep", score().set(C::kSweep, -64 * 6).note(60, 40).set(C::kSweep, 0).note(60, 40),
         {{9.5, 10.5, {{55.5}}}, {41, 79, {{60}}}}, 80},
        {"vibrato", score().set(C::kVibratoDepth, 64).set(C::kVibratoRange, 2).set(C::kVibratoDelay, 20).note(60, 60),
         {{1, 9, {{60}}}, {13.5, 14.5, {{61}}}, {21.5, 22.5, {{59}}}, {29.5, 30.5, {{61}}}}, 60},
        {"vibrato of the volume", score().set(C::kVibratoDepth, 64).set(C::kVibratoTarget, 1).set(C::kVibratoSpeed, 8).note(60, 60),
         {{7, 9, {both(60, 1)}}, {23, 25, {both(60, 0.5)}}}, 60},
        {"vibrato of the pan", score().set(C::kVibratoDepth, 127).set(C::kVibratoTarget, 2).set(C::kVibratoSpeed, 8).note(60, 60),
         {{7.5, 8.5, {{60, 0.01, 1}}}, {23.5, 24.5, {{60, 1, 0.01}}}}, 60},
        {"bends", score().set(C::kBendRange, 4).set(C::kBend, -64).note(60, 20).move(C::kBend, 64, 40).note(60, 60),
         {{1, 19, {{58}}}, {39.5, 40.5, {{60}}}, {61, 79, {{62}}}}, 80},
        {"transposed", score().set(C::kTranspose, -12).note(60, 20), {{1, 19, {{48}}}}, 20},

        {"a note's envelope", score().instrument(kBell).note(69, 80),
         {{5.5, 6.5, {both(69, kHalf * 0.81)}}, {20, 55, {{69}}}, {65, 67, {both(69, falling(10))}}, {73, 79, {both(69, kHalf * 0.254)}},
          {83, 85, {both(69, falling(4, 0.254))}}}, 185},
        {"the track's own envelope", score().instrument(kBell).set(C::kAttack, 127).set(C::kSustain, 127).set(C::kRelease, 127).note(69, 60)
                                       .add({C::kInstrumentsEnvelope}).note(69, 40),
         {{0.5, 59, {{69}}}, {65.5, 66.5, {both(69, kHalf * 0.81)}}}, 220},
        {"no click before a low sustain", score().set(C::kDecay, 127).set(C::kSustain, 32).note(72, 20), {{0, 0.4, {both(72, kHalf * 0.0635)}}}, 20},
        {"ranges of keys and velocities", score().instrument(kZones).note(59, 10).note(60, 10, 63).note(72, 10, 64).note(73, 10),
         {{1, 9, {{59}}}, {11, 19, {both(60, kHalf * 0.5 * 63 * 63 / 127 / 127)}},
          {21, 29, {both(72, kHalf * 0.25 * 64 * 64 / 127 / 127)}}, {31, 39, {both(73, kHalf * 0.125)}}}, 40},
        {"drums play through", score().instrument(kDrums).note(36, 1).wait(19).note(37, 1).note(38, 1),
         {{1, 9, {{36}}}, {11, 19, {}}, {23, 39, {{37}}}}, 40},
        {"a note until its wave has ended", score().instrument(kShort).note(69, 0).note(81, 0).note(69, 10),
         {{1, 24, {{69}}}, {27, 37, {{81}}}, {41, 47, {{69}}}}, 50},
        {"a note that goes on in the last one's wave", score().instrument(kBell).set(C::kTie, 1).notes("A4 A5", 30, 127).set(C::kTie, 0).wait(10),
         {{20, 29, {{69}}}, {31, 45, {{81}}}}, 176},
        {"a pedal", score().set(C::kPedal, 64).notes("C4 E4", 10).set(C::kPedal, 63).note(67, 10),
         {{1, 9, {{60}}}, {11, 19, {{60}, {64}}}, {23, 29, {{67}}}}, 30},
        {"what outlives its track", score().set(C::kNotesWait, 0).note(60, 30).note(64, 20), {{1, 19, {{60}, {64}}}, {21, 29, {{60}}}}, 30},
        {"a drum that outlives its track and has no end", score().instrument(kDrums).set(C::kNotesWait, 0).note(39, 20), {{1, 19, {{39}}}}, 21},
        {"a volume that moves on without its track", score().set(C::kNotesWait, 0).note(60, 60).move(C::kTrackVolume, 0, 40), {{41, 59, {}}}, 60},

        {"velocities", score().note(60, 10, 64).set(C::kVelocityScale, 64).note(60, 10),
         {{1, 9, {both(60, kHalf * 0.254)}}, {11, 19, {both(60, kHalf * 0.254)}}}, 20},
        {"volumes", score().set(C::kTrackVolume, 90).note(60, 10).set(C::kSecondVolume, 90).note(60, 10).set(C::kWholeVolume, 90).note(60, 10)
                        .move(C::kTrackVolume, 0, 20).note(60, 30),
         {{1, 9, {both(60, kHalf * 0.502)}}, {11, 19, {both(60, kHalf * 0.252)}}, {21, 29, {both(60, kHalf * 0.127)}}, {51, 59, {}}}, 60},
        {"pans", score().set(C::kPan, 0).note(60, 10).set(C::kPan, 64).set(C::kNotePan, 127).note(60, 10).set(C::kPan, 22).set(C::kNotePan, 64).note(60, 10),
         {{1, 9, {{60, 1, 0}}}, {11, 19, {{60, 0, 1}}}, {21, 29, {{60, 0.9129, 0.4082}}}}, 30},

        // A comparison decides on a note; a variable gives its length, and how long a bend takes.
        {"variables", score().add({C::kCalculate, C::kSet, 0, 0, 10, C::kCalculate, C::kMultiply, 0, 0, 2, C::kCalculate, C::kIsMore, 0, 0, 20,
                                   C::kIf, 60, 127, 10, C::kCalculate, C::kIsAtMost, 0, 0, 20, C::kIf, 64, 127, 10,
                                   C::kWithVariable, 67, 127, 0, C::kAfterVariable, C::kBend, 127, 0, 72, 127, 40}),
         {{1, 9, {{64}}}, {11, 29, {{67}}}, {39.5, 40.5, {{73}}}, {51, 69, {{73.984}}}}, 70},
        {"random numbers", score().add({C::kWithRandom, 60, 127, 0, 20, 0, 20, C::kAfterRandom, C::kWithRandom, C::kBend, 0, 64, 0, 64, 0, 20, 0, 20, 60, 127, 40}),
         {{1, 19, {{60}}}, {41, 59, {{61}}}}, 60},
        {"commands that nobody needs", score().add({0xB6, 60, 0xD6, 60, 0xE2, 60, 60, C::kTracksUsed, 0, 1, C::kCalculate, 0xE0, 1, 2}).note(60, 10),
         {{1, 9, {{60}}}}, 10},
    };
    // clang-format on
    for (const Case& c : cases) {
        ScoreFile file = make_scores({c.score}, instruments());
        EXPECT_EQ(ScorePlayer::find_fault(read(file)), "") << c.name;
        u32 voice = voice_start(read(file));
        voice_set_volume(voice, 1, 0);
        std::vector<s16> heard(2 * 3 * kSampleRate);
        f64 end = 0;
        for (u32 i = 0; i < heard.size() / 2; i += 320) {
            mix(&heard[2 * i], 320);
            // Blocks of 320 frames are one tick each, so end is the tick at which the voice was
            // first found to be over. It stays 0 for a score that goes on, just as the case says.
            if (!end && !voice_active(voice)) end = i / 320 + 1;
        }
        EXPECT_NEAR(end, c.end, 2) << c.name;
        expect_moments(c, heard);
        voice_stop(voice);
        // Scores without an end are still playing here; half a second lets the stopped voice fade
        // out before the next case.
        mix(heard.data(), kSampleRate / 2);
        EXPECT_FALSE(voice_active(voice)) << c.name;
    }
}

TEST(Scores, WhatIsWrongEndsATrackAndHasAName) {
    using C = Command;
    // Puts depth loops around each other: eight are allowed, the ninth is too deep.
    auto endless = [](u8 depth) {
        ScoreWriter score;
        for (; depth; --depth) score = ScoreWriter().loop(2, score);
        return score.note(60, 10);
    };
    struct {
        ScoreWriter score;
        const char* fault;
        // With true, a note that the bank lacks is no fault as long as another one plays: keys 35
        // and 36 of the drums pass together. With false, the lacking note is enough.
        bool bank_is_whole = true;
    } cases[] = {
        {ScoreWriter().add({C::kJump, 0, 0, 0}), "reads on without waiting"},
        {ScoreWriter().set(C::kNotesWait, 0).loop(0, ScoreWriter().note(60, 0)), "reads on without waiting"},
        {ScoreWriter().add({C::kJump, 255, 255, 255}), "leads out of its file"},
        {ScoreWriter().track(1, ScoreWriter().add({C::kCall, 0, 255, 0})).wait(10), "leads out of its file"},
        {endless(8), ""},
        {endless(9), "too deep"},
        {ScoreWriter().add({C::kCall, 0, 0, 0}), "too deep"},
        {ScoreWriter().add({C::kReturn, C::kLoopEnd, C::kOpenTrack, 16, 0, 0, 0}).note(60, 10), ""},
        {ScoreWriter().add({0x9F}).note(60, 10), "unknown command 0x9F"},
        {ScoreWriter().instrument(kNumbers).note(60, 10), "instrument 5 has no such note"},
        {ScoreWriter().instrument(kDrums).note(35, 10), "instrument 3 has no such note"},
        {ScoreWriter().instrument(kDrums).note(35, 10).note(36, 10), ""},
        {ScoreWriter().instrument(kDrums).note(35, 10).note(36, 10), "instrument 3 has no such note", false},
        {ScoreWriter().note(60, 10, 0), "no note with a volume"},
        {ScoreWriter().wait(10), "no note with a volume"},
    };
    for (auto& c : cases) {
        ScoreFile file = make_scores({c.score}, instruments());
        Score score = read(file);
        std::string fault = ScorePlayer::find_fault(score, c.bank_is_whole);
        EXPECT_NE(fault.find(c.fault), fault.npos) << fault;
        // An expected empty name would be found in whatever fault there is, so this asks that the
        // fault is empty just when it should be.
        EXPECT_EQ(fault.empty(), !*c.fault) << fault;
        u32 voice = voice_start(score);
        // The score is played in spite of its fault: the tracks have to end by themselves, within
        // the second that is mixed.
        voice_set_volume(voice, 1, 0);
        std::vector<s16> heard(2 * kSampleRate);
        mix(heard.data(), kSampleRate);
        EXPECT_FALSE(voice_active(voice)) << c.fault;
    }
    BankRoom room{2};
    WaveFile bank = make_bank(instruments());
    EXPECT_EQ(read_bank(bank.sounds, bank.samples, room).fault, "its bank has too many notes");
}

TEST(Scores, ATrackThatNeverWaitsLeavesTheOthersAlone) {
    // The empty loop without an end takes no time at all, so reading it must be given up at some
    // point, or mix would not return.
    ScoreWriter stuck = ScoreWriter().loop(0, ScoreWriter()), fine = ScoreWriter().note(60, 20);
    // The file has another score before this one; its tracks are found all the same.
    ScoreFile file = make_scores({fine, ScoreWriter().tempo(kTempo).track(1, stuck).track(2, fine)}, instruments());
    u32 voice = voice_start(read(file, 1));
    voice_set_volume(voice, 1, 0);
    std::vector<s16> heard(2 * kSampleRate);
    mix(heard.data(), kSampleRate);
    expect_moments({"the other track", {}, {{1, 19, {{60}}}}, 20}, heard);
}

// However many frames the device asks for, and whatever plays.
TEST(Scores, SoundTheSameInPartsOfAnySize) {
    // At 32000 frames a second and this tempo a tick is about 291.97 frames, not a whole number,
    // so ticks fall at shifting places within the mixed parts.
    ScoreWriter score = ScoreWriter().tempo(137).set(Command::kVibratoDepth, 40).instrument(kBell);
    score.track(1, ScoreWriter().instrument(kZones).loop(9, ScoreWriter().notes("C4 E5 G3", 7))).notes("C4 G4 C5", 23);
    ScoreFile file = make_scores({score}, instruments());
    WaveFile waves = make_waves({with(tone(64), {60, 90, 80, 100, 3})});
    std::vector<s16> first;
    // The first size mixes everything at once and gives the samples that the others must match. 97
    // doesn't divide 32000, so its last part has 87 frames.
    for (u32 size : {32000, 1, 97, 512, 700}) {
        std::vector<s16> heard(2 * 32000);
        for (u32 voice : {voice_start(read(file)), voice_start(read_wave_sound(waves.sounds, waves.samples, 0))})
            voice_set_volume(voice, 1, 0);
        for (u32 i = 0; i < 32000; i += size) mix(&heard[2 * i], std::min(size, 32000 - i));
        if (first.empty()) first = heard;
        EXPECT_EQ(heard, first) << size;
        for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
        mix(heard.data(), 32000);
    }
}

// For the thread sanitizer, too: the game starts, steers and replaces them, banks come and go, and the device mixes.
TEST(Scores, AreSteeredWhileTheyAreMixed) {
    std::atomic<bool> is_done = false;
    std::thread device([&] {
        s16 heard[2 * 64];
        while (!is_done) mix(heard, 64);
    });
    ScoreFile file = make_scores({ScoreWriter().tempo(500).loop(0, ScoreWriter().instrument(kBell).notes("C4 E4", 3))},
                                 instruments());
    for (int i = 0; i < 300; ++i) {
        u32 voice = voice_start(read(file));
        // All voices may be busy, as stopped ones are free only after the device has mixed their
        // end.
        if (voice == kNoVoice) continue;
        voice_set_volume(voice, 0.5f, 100);
        voice_pause(voice, i % 3 == 0);
        EXPECT_TRUE(voice_plays(voice));  // whatever became of the voice's last one
        if (i % 5) voice_stop(voice);
    }
    for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
    // The device has to be mixing still, since that is what ends the stopped voices; setting
    // is_done first could leave this loop waiting for ever.
    for (u32 i = 0; i < kVoices; ++i)
        while (voice_active(i)) std::this_thread::yield();
    is_done = true;
    device.join();
}

TEST(Scores, DamagedOnesAndTheirBanksAreNeverReadBeyondTheirEnd) {
    ScoreWriter score = ScoreWriter().tempo(240).track(1, ScoreWriter().instrument(kBell).notes("C4 E4", 3));
    score.instrument(kZones)
        .loop(2, ScoreWriter().notes("C4 C5 C6", 3))
        .instrument(kDrums)
        .call(ScoreWriter().note(36, 0));
    const ScoreFile good = make_scores({score}, instruments());
    std::vector<s16> heard(2 * 4000);
    auto play = [&](const ScoreFile& file) {
        is_readable([&] {
            BankRoom room;
            InstrumentBank bank = read_bank(file.bank.sounds, file.bank.samples, room);
            Score damaged{read_commands(file.scores), file.starts[0], bank.bank};
            ScorePlayer::find_fault(damaged);
            // Played even if find_fault has something to say: the player itself must stay inside
            // the file.
            voice_set_volume(voice_start(damaged), 1, 0);
        });
        mix(heard.data(), 4000);
        // The voices are mixed to their end before the caller puts other bytes into the file.
        for (u32 i = 0; i < kVoices; ++i) voice_stop(i);
        while (voice_active(0)) mix(heard.data(), 4000);
    };
    ScoreFile file = good;
    for (Bytes* part : {&file.scores, &file.bank.sounds, &file.bank.samples}) {
        // One part is damaged at a time while the other two stay good. The copy is needed because
        // play reads from file, which is overwritten for each damage.
        Bytes whole = *part;
        each_damaged({whole.begin(), whole.end()}, [&](const std::string& damaged) {
            part->assign(damaged.begin(), damaged.end());
            part->shrink_to_fit();  // the address sanitizer knows its end
            play(file);
        });
        *part = whole;
    }
    // The bank is whole again, so here the commands alone are random. The instrument before them
    // changes from round to round, and the fixed seed repeats the same bytes in each run.
    std::minstd_rand random(1);
    for (int i = 0; i < 1000; ++i) {
        Bytes commands(40);
        for (u8& byte : commands) byte = u8(random() >> 8);
        file.scores = make_scores({ScoreWriter().instrument(u32(i) % kNumbers).add(commands)}, {}).scores;
        play(file);
    }
}
