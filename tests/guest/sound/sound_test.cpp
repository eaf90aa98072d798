/*
 * Plays sounds through the game's sound interface and reads the mixer's output as numbers.
 * SoundFiles builds an archive whose sounds are constant levels, so one sample tells which of them
 * are playing and how loud. GameSound loads it and keeps two clocks apart: heard() lets the mixer
 * run on, while next_frame() runs the game's own update, which clears ended handles and allows an
 * effect to start again. Many tests rest on calling one without the other. Further tests damage or
 * rearrange the archive's records before loading and check both the sound and the log.
 */
#include "tests/support/sound.h"
#include "guest/data/file_manager.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "runtime/audio/mixer.h"
#include "runtime/core/game_folder.h"
#include "sample/sound_writer.h"
#include "tests/support/damaged.h"
#include "tests/support/sample_game.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <vector>

namespace {

constexpr u32 kFrame = kSampleRate / 60;
// The guest's table gives each music number the sound to play. Entry 5 is set to 1 by the fixture,
// so music 5 is heard as the stream of level 2000.
constexpr Global<be_u32> sound_of_music_5{0x80230578 + 5 * sizeof(be_u32)};

// Level tones tell by their sum what plays: three pieces of music loop, two effects last for half a second, and so does
// one that is kept as notes. Another one's note is short, but hardly fades.
struct SoundFiles {
    // Half a second is just over 30 frames of the game, so an effect still sounds after 25 frames
    // and has ended after 31.
    static constexpr u32 kSounds = 128, kMusic = 3, kFrames = kSampleRate / 2;
    static constexpr s16 kNotes = 400;

    Bytes archive, music[kMusic];
    const char* first_name = "music 0";  // in the game's list of files

    SoundFiles(Wave::Format effects_format = Wave::kBits16) {
        // Each level is twice the one before, from 1000 to 16000, so any set of them has a sum of
        // its own. All five together make 31000 and still fit into 16 bits.
        auto level = [](u32 number) { return std::vector<s16>(kFrames, s16(1000 << number)); };
        // Numbers that get no entry below stay of kind 0, which the game treats as sounds the
        // archive doesn't have.
        std::vector<ListedSound> sounds(kSounds, {0, 0});
        for (u32 i = 0; i < kMusic; ++i) {
            sounds[i] = {ArchiveSound::kStream, i};
            music[i] = make_stream({{level(i), level(i)}, Wave::kBits16, kSampleRate, 0});
        }
        sounds[40] = {ArchiveSound::kWave, kMusic, 0};
        sounds[72] = {ArchiveSound::kWave, kMusic, 1};
        // These play the same streams as sounds 0 to 2, but as effects in player 1, where they
        // compete for places.
        for (u32 i = 0; i < kMusic; ++i) sounds[100 + i] = {ArchiveSound::kStream, i, 0, 127, 1};
        std::vector<WaveEffect> effects;
        for (u32 i : {3, 4}) effects.push_back({{{level(i)}, effects_format}, 127, 0});  // on the left
        sounds[103] = {ArchiveSound::kSequence, kMusic + 1, 0, 127, 1};
        // The instrument's wave is only 100 samples long and loops, so the length of a note is set
        // by the score and not by the wave.
        InstrumentParts organ{{{{{std::vector<s16>(100, kNotes)}, Wave::kBits16, kSampleRate, 0}, 127, 0}}};
        sounds[104] = {ArchiveSound::kSequence, kMusic + 1, 1, 127, 1};
        // The first score plays two notes of 24 ticks, together half a second. The second sets its
        // release to 0 and plays one of 3 ticks, which goes on ringing long after the score is
        // over.
        ScoreFile scores = make_scores(
            {ScoreWriter().note(60, 24).note(60, 24), ScoreWriter().set(Command::kRelease, 0).note(60, 3)}, {organ});
        archive = make_sound_archive(sounds, {"music 0", "music 1", "music 2"}, make_waves(effects), {0, 2}, scores);
    }

    // Records to damage.
    template<class T> static T& open(const T& record) { return const_cast<T&>(record); }
    SoundBlock info() { return sound_block(archive, sound_magic("INFO")); }
    ArchiveInfo& tables() { return open(info().at<ArchiveInfo>(0)); }
    ArchiveSound& sound(u32 i) { return open(info().entry<ArchiveSound>(tables().sounds, i)); }
    ArchivePlayer& player(u32 i) { return open(info().entry<ArchivePlayer>(tables().players, i)); }
    ArchiveFile& file(u32 i) { return open(info().entry<ArchiveFile>(tables().files, i)); }
    ArchiveItem& item(u32 i) { return open(info().entry<ArchiveItem>(group().items, i)); }
    ArchiveGroup& group() { return open(info().entry<ArchiveGroup>(tables().groups, 0)); }
    ArchiveScoreDetails& score() { return open(info().follow<ArchiveScoreDetails>(sound(103).details)); }
    StreamInfo& stream() {
        SoundBlock head = sound_block(music[0], sound_magic("HEAD"));
        return open(head.follow<StreamInfo>(head.at<StreamHead>(0).stream));
    }
    WaveInfo& wave(u32 i = 0) {
        SoundBlock waves = sound_block(sound_block(archive, sound_magic("FILE")).bytes, sound_magic("WAVE"));
        // The block starts with a count of four bytes, followed by one offset for each wave, so
        // the offset of wave 1 is read at 8.
        return open(waves.at<WaveInfo>(waves.at<be_u32>(4 + 4 * i)));
    }
    WaveNote& note(u32 i) {
        SoundBlock data = sound_block(sound_block(archive, sound_magic("FILE")).bytes, sound_magic("DATA"));
        return open(data.entry<WaveNote>(data.entry<WaveSound>({SoundReference::kOffset}, i).notes, 0));
    }
    SoundReference& instrument() {
        // Item offsets count from the start of the files' block and not from that of the archive,
        // hence files_start().
        SoundBytes bank = SoundBytes(archive).subspan(files_start() + item(2).data_offset);
        return open(sound_block(bank, sound_magic("DATA")).table({SoundReference::kOffset}).entries[0]);
    }
    u32 files_start() const { return u32(sound_block(archive, sound_magic("FILE")).bytes.data() - archive.data()); }

    // Further records take the place of sounds that nobody plays.
    template<class T> SoundReference add(const T& record) {
        // A record is copied over one entry of the sound table, so it must not be larger than such
        // an entry. Numbers from 110 are used up one by one, which leaves room for 18 records.
        static_assert(sizeof record <= sizeof(ArchiveSound));
        ArchiveSound& unused = sound(next_unused++);
        std::memcpy(&unused, &record, sizeof record);
        // References count from the start of the INFO block, so the address has to be turned into
        // a distance from there.
        return {SoundReference::kOffset, 0, 0, u32(reinterpret_cast<u8*>(&unused) - info().bytes.data())};
    }
    template<std::size_t kCount> SoundReference add_table(const SoundReference (&entries)[kCount]) {
        // In the archive a table is its count followed by its references, and this struct has the
        // same layout. With the limit in add() only short tables fit.
        struct {
            be_u32 count = kCount;
            SoundReference all[kCount];
        } table;
        std::copy_n(entries, kCount, table.all);
        return add(table);
    }
    u32 next_unused = 110;
};
constexpr s16 kMusic0 = 1000, kMusic1 = 2000, kMusic2 = 4000, kEffect40 = 8000, kEffect72 = 16000;

// Owns the sound interface and the copies of all loaded files. A test may call load() again with
// other files; the older copies stay until forget_files(), because sounds may still be reading
// from them.
class GameSound : public testing::Test {
protected:
    SoundInterface* sound = create_sound();
    u32 samples_music_5 = sound_of_music_5;
    std::vector<u8*> loaded;

    void load(const SoundFiles& sounds = {}) {
        OnGuestStack<SoundFileMap> files;
        auto add = [&](const char* name, const Bytes& bytes) {
            // The extra byte gives an empty file some memory of its own too.
            auto* copy = static_cast<u8*>(heap_b_alloc(u32(bytes.size()) + 1));
            loaded.push_back(copy);
            std::copy(bytes.begin(), bytes.end(), copy);
            (*files)[name] = {name, copy, u32(bytes.size())};
        };
        add("tones", sounds.archive);
        add(sounds.first_name, sounds.music[0]);
        add("/music 1", sounds.music[1]);  // the archive leaves out the root
        add("music 2", sounds.music[2]);
        sound_manager_setup(sound->manager, files, "tones");
    }
    void SetUp() override {
        // The entry lies in guest memory that outlives the fixture, so its old value was saved on
        // construction and is put back in TearDown().
        sound_of_music_5 = 1;
        load();
        next_frame();
    }
    void forget_files() {
        // The order matters: after the stops the mixer runs for 20 frames to let go of its voices,
        // and only then are the bytes they read from freed.
        sound->manager->stop_music();
        sound->manager->stop_all_effects();
        heard(20);
        for (u8* file : loaded) heap_b_free(file);
        loaded.clear();
    }
    void TearDown() override {
        forget_files();
        delete_node(sound);
        sound_of_music_5 = samples_music_5;
    }

    // What is heard on the left after some frames of the game.
    static s16 heard(u32 frames = 1) {
        // The output holds pairs of left and right, so the last left sample is the second from the
        // end. With more frames the result is the level at their end and not an average.
        std::vector<s16> output(2 * kFrame * frames);
        mix(output.data(), kFrame * frames);
        return output[output.size() - 2];
    }
    void next_frame() { sound->tick(); }
};

}  // namespace

// Effect 40 sounds for 30 frames. The second request comes in the same frame and is ignored, so
// the effect ends on time: it is there after 20 + 5 frames and gone after 35. Effect 72 is asked
// for again after an update and starts over, or it would have ended 15 frames into the next 25.
TEST_F(GameSound, AnEffectStartsOnceAFrameAndOnlyCutsOffItself) {
    sound->play_sound(40);
    EXPECT_EQ(heard(20), kEffect40);
    sound->play_sound(40);  // would go on for another half second
    sound->play_sound(72);
    EXPECT_EQ(heard(5), kEffect40 + kEffect72);
    EXPECT_EQ(heard(10), kEffect72);
    next_frame();
    sound->play_sound(72);
    EXPECT_EQ(heard(25), kEffect72);
    sound->stop_sound(72);
    sound->play_sound(72);  // still the same frame
    // Stopping one effect doesn't lift its mark for this frame, so it stays silent. Stopping all
    // of them does, as the next request shows.
    EXPECT_EQ(heard(), 0);
    sound->stop_all_effects();
    sound->play_sound(72);
    EXPECT_EQ(heard(), kEffect72);
}

TEST_F(GameSound, AHandleIsEmptyWhenItsSoundHasEndedOrWasStopped) {
    SoundHandle* handle = sound->manager->effect_handles + 40;
    sound->play_sound(40);
    EXPECT_TRUE(handle->sound);
    // The mixer is past the end, but the handle is emptied only by the update in the next line. A
    // stop empties it at once.
    heard(31);
    next_frame();
    EXPECT_FALSE(handle->sound);
    sound->play_sound(40);
    sound->stop_sound(40);
    EXPECT_FALSE(handle->sound);
    sound->play_sound(41);  // the archive doesn't have it
    EXPECT_FALSE(sound->manager->effect_handles[41].sound);
}

// What ended since the last update still stands in its handle, while another sound takes its place in the mixer.
TEST_F(GameSound, AStaleHandleDoesntReachTheNextSound) {
    sound->play_sound(40);
    heard(31);
    sound->play_sound(72);
    // The handle of sound 40 still points to what it played, though that has ended. If the stop or
    // the volume went through it unchecked, sound 72 would be hit in its place.
    sound->stop_sound(40);
    sound->set_effects_volume(0.5f);
    EXPECT_EQ(heard(2), kEffect72 / 2);
}

// A newcomer to a full player pushes out a sound whose priority is no higher than its own, or is
// refused. With a limit of 2 and priorities 5, 4, 4 the third pushes out the second, and with 5,
// 5, 5 the oldest goes. With 5, 5, 4 the third is refused. A limit of 0 means no limit.
TEST_F(GameSound, AFullPlayerGivesWayToWhatMattersAsMuch) {
    struct {
        u8 limit, priorities[3];
        bool play[3];
    } cases[] = {{2, {5, 5, 5}, {false, true, true}}, {2, {5, 4, 4}, {true, false, true}},
                 {2, {5, 5, 4}, {true, true, false}}, {1, {4, 5, 9}, {false, false, true}},
                 {3, {9, 9, 1}, {true, true, true}},  {0, {9, 9, 1}, {true, true, true}}};
    const SoundHandle* handles = sound->manager->effect_handles + 100;
    for (auto& c : cases) {
        SoundFiles files;
        files.player(1).limit = c.limit;
        for (u32 i = 0; i < 3; ++i) files.sound(100 + i).priority = c.priorities[i];
        load(files);
        // Sound 40 belongs to another player and must come through in every case. For the first
        // case the sum is 8000 + 2000 + 4000 = 14000.
        s16 expected = kEffect40;  // of another player
        sound->play_sound(40);
        for (u32 i = 0; i < 3; ++i) {
            sound->play_sound(100 + i);
            if (c.play[i]) expected += s16(kMusic0 << i);
        }
        EXPECT_EQ(heard(), expected) << &c - cases;
        for (u32 i = 0; i < 3; ++i) EXPECT_EQ(bool(handles[i].sound), c.play[i]) << &c - cases << ", " << i;
        next_frame();
    }
}

// Sound 102 has the lowest priority of those used here and would be the first to go. That it
// survives shows that its own restart needs no further place, and that a stopped sound 100 no
// longer counts when 101 asks for one.
TEST_F(GameSound, AStoppedSoundLeavesItsPlayerAtOnce) {
    SoundFiles files;
    files.sound(102).priority = 1;
    load(files);
    for (u32 number : {100, 102}) sound->play_sound(number);
    next_frame();
    sound->play_sound(102);  // again: it takes its own place
    EXPECT_EQ(heard(), kMusic0 + kMusic2);
    sound->stop_sound(100);
    sound->play_sound(101);
    EXPECT_EQ(heard(), kMusic1 + kMusic2);
}

TEST_F(GameSound, WhatIsKeptAsNotesIsOneSound) {
    constexpr s16 kNotes = SoundFiles::kNotes;
    SoundHandle* handle = sound->manager->effect_handles + 103;
    sound->play_sound(103);
    EXPECT_EQ(heard(2), kNotes);
    sound->set_effects_volume(0.5f);
    EXPECT_EQ(heard(2), kNotes / 2);
    snd_sound_pause(handle->sound, true);
    // Silence for 60 frames is longer than the whole piece. If time went on during the pause,
    // nothing would be left to hear afterwards.
    EXPECT_EQ(heard(60), 0);
    next_frame();
    snd_sound_pause(handle->sound, false);
    // With the four frames before the pause this makes 28 of 30, so the second note still sounds.
    // Four more lead past the end, while the handle waits for the next update.
    EXPECT_EQ(heard(24), kNotes / 2);
    next_frame();
    EXPECT_TRUE(handle->sound);
    EXPECT_EQ(heard(4), 0);
    next_frame();
    EXPECT_FALSE(handle->sound);

    sound->set_effects_volume(1);
    sound->play_sound(103);
    sound->play_sound(100);
    EXPECT_EQ(heard(), kNotes + kMusic0);
    // The player holds two sounds, so the oldest of equal priority, the one made of notes, gives
    // way with all its voices.
    sound->play_sound(101);  // their player is full
    EXPECT_EQ(heard(), kMusic0 + kMusic1);
    EXPECT_FALSE(handle->sound);
    next_frame();
    sound->play_sound(103);
    EXPECT_EQ(heard(), kNotes + kMusic1);
    sound->stop_sound(103);
    EXPECT_EQ(heard(), kMusic1);
}

// Otherwise a full player would refuse sounds for as long as an important one's notes ring.
TEST_F(GameSound, NotesThatRingTakeNoPlaceButObey) {
    constexpr s16 kNotes = SoundFiles::kNotes;
    SoundFiles files;
    // With one place and the highest priority for sound 104, anything else is refused for as long
    // as that sound counts.
    files.player(1).limit = 1;
    files.sound(104).priority = 127;
    load(files);
    const SoundHandle* handles = sound->manager->effect_handles;
    for (int round = 0; round < 2; ++round) {  // the second time in a voice that has rung before
        sound->play_sound(104);
        sound->play_sound(100);
        EXPECT_FALSE(handles[100].sound);  // before anything was mixed
        // One frame is shorter than the note's 3 ticks, so the score is still running and sound
        // 100 is refused again after the update.
        EXPECT_EQ(heard(), kNotes);
        next_frame();
        sound->play_sound(100);
        EXPECT_FALSE(handles[100].sound);
        // The score has ended within these ten frames and only the ringing is left. It fades a
        // little, which is why the level is compared with some tolerance from here on.
        EXPECT_NEAR(heard(10), kNotes, 3);
        next_frame();
        for (u32 number : {100, 101}) sound->play_sound(number);  // the second one takes the first one's place
        EXPECT_NEAR(heard(), kNotes + kMusic1, 3);
        sound->set_effects_volume(0.5f);
        // Although the ringing note has given up its place, it still belongs to its sound: the
        // volume halves it here, and the stop below ends it.
        EXPECT_NEAR(heard(), (kNotes + kMusic1) / 2, 3);
        sound->set_effects_volume(1);
        sound->stop_sound(104);
        EXPECT_EQ(heard(20), kMusic1);
        sound->stop_sound(101);
        EXPECT_EQ(heard(), 0);
        next_frame();
    }
}

TEST_F(GameSound, VolumesActWithoutTheUpdate) {
    sound->play_music(0);
    sound->play_sound(40);
    EXPECT_EQ(heard(), kMusic0 + kEffect40);
    sound->set_music_volume(0.5f);
    sound->set_effects_volume(0.25f);
    // No update runs in this test, so the volumes have to reach the playing sounds directly: 1000
    // / 2 + 8000 / 4 = 2500.
    EXPECT_EQ(heard(), kMusic0 / 2 + kEffect40 / 4);
    sound->set_music_volume(NAN);
    sound->set_effects_volume(1e9f);
    // A volume that isn't a number silences the music, and one far too large is cut down to full
    // volume.
    EXPECT_EQ(heard(), kEffect40);
}

TEST_F(GameSound, AFadeIsTheOldMusicsOwn) {
    sound->set_music_volume(0.5f);
    sound->play_music(0);
    heard();
    sound->fade_music(20);
    // Halfway through the fade, half of the half volume is left: 1000 / 4 = 250. The new music
    // then starts at its full 2000 / 2, because the fade belonged to the old sound and not to the
    // music volume.
    EXPECT_NEAR(heard(10), kMusic0 / 4, 2);
    EXPECT_EQ(heard(11), 0);
    sound->play_music(5);
    EXPECT_EQ(heard(), kMusic1 / 2);
}

TEST_F(GameSound, MusicPausesAndResumes) {
    EXPECT_EQ(sound->is_music_paused(), 0u);
    sound->play_music(0);
    heard();
    sound->pause_music();
    EXPECT_EQ(sound->is_music_paused(), 1u);
    EXPECT_EQ(heard(), 0);
    sound->resume_music();
    EXPECT_EQ(sound->is_music_paused(), 0u);
    EXPECT_EQ(heard(), kMusic0);
    sound->pause_music();
    sound->stop_music();
    EXPECT_EQ(sound->is_music_paused(), 0u);
}

TEST_F(GameSound, NumbersBeyondTheTables) {
    // The mark for a played number is a bit shifted by that number, as the console's processor
    // does it: six bits of the count matter, and 32 to 63 give 0. So 40 leaves no mark, and 67
    // leaves the one of 3. Numbers behind the table play music 0.
    struct {
        u32 number;
        u32 played_music;
        s16 heard;
    } cases[] = {{5, 1 << 5, kMusic1}, {20, 1 << 20, kMusic0}, {40, 0, kMusic0}, {64 + 3, 1 << 3, kMusic0}};
    for (auto& c : cases) {
        save_data->played_music = 0;
        sound->play_music(c.number);
        EXPECT_EQ(save_data->played_music, c.played_music) << c.number;
        EXPECT_EQ(heard(), c.heard) << c.number;
    }
    sound->stop_music();
    heard();

    // The marks for effects of this frame take 128 bytes. The kilobyte behind them is compared
    // before and after, which covers a stray write for 128, 168 and 1000.
    constexpr Address kBehindTheMarks = 0x802D62F8 + 128;
    std::vector<u8> before(at<u8>(kBehindTheMarks), at<u8>(kBehindTheMarks) + 1024);
    for (u32 number : {128u, 168u, 1000u, 0xFFFFFFFFu}) sound->play_sound(number);
    EXPECT_EQ(std::memcmp(before.data(), at(kBehindTheMarks), before.size()), 0);
    EXPECT_EQ(heard(), 0);
}

TEST_F(GameSound, ActionsMakeTheirRequestInTurn) {
    auto* steps = create<LockedList>(0);
    steps->append(sound->make_play_music_action(5));
    steps->append(sound->make_play_sound_action(40));
    steps->append(sound->make_fade_music_action(1));
    // None of the three steps takes time, so a single tick carries them all out in order and
    // empties the list.
    steps->tick();
    EXPECT_TRUE(steps->empty());
    EXPECT_EQ(heard(2), kEffect40);
    // The faded music went on silently. Setting the volume brings it back, which would not work
    // had the fade stopped it.
    sound->set_music_volume(1);
    EXPECT_EQ(heard(), kEffect40 + kMusic1);
    steps->append(sound->make_stop_music_action());
    steps->tick();
    EXPECT_EQ(heard(), kEffect40);
    EXPECT_EQ(sound->music_stopped, 1);
    steps->destroy(1);
}

TEST_F(GameSound, WhatDoesntFitCostsOneSoundAndALineInTheLog) {
    // Each case damages one thing and asks for music 0 and sound 40. The sum tells what was lost:
    // 9000 is both, 8000 only the effect, 1000 only the music, 0 neither. Some numbers are chosen
    // for 32-bit arithmetic: 0x20000001 references of eight bytes wrap to 8. The rate shows how
    // its three bytes are put together: a 2 on top adds 131072 to 32000, which gives 163072.
    struct {
        const char* what;
        void (*damage)(SoundFiles&);
        s16 heard;
        const char* log;
    } cases[] = {
        {"nothing", [](SoundFiles&) {}, kMusic0 + kEffect40, "sound 41 won't be heard: it is of kind 0"},
        {"another form", [](SoundFiles& f) { f.archive[0] = 'X'; }, 0, "tones can't be read"},
        {"an empty file", [](SoundFiles& f) { f.archive.clear(); }, 0, "tones can't be read"},
        {"too many sounds", [](SoundFiles& f) { f.open(f.info().table(f.tables().sounds)).count = 0x20000001; }, 0,
         "without sound"},
        {"another kind", [](SoundFiles& f) { f.sound(0).kind = 9; }, kEffect40,
         "it is of kind 9 [kind 9, file 0: 5253544D FEFF0100 "},
        {"no such file", [](SoundFiles& f) { f.sound(40).file = 9; }, kMusic0, "sound 40 won't be heard: the archive"},
        {"no such effect",
         [](SoundFiles& f) { f.open(f.info().follow<ArchiveWaveDetails>(f.sound(40).details)).index = 2; }, kMusic0,
         "sound 40 won't be heard: a table has no entry 2"},
        {"a path outside", [](SoundFiles& f) { f.file(0).path.offset = 0xFFFFFFFF; }, kEffect40, "sound 0 won't"},
        {"data outside", [](SoundFiles& f) { f.group().data_offset = 0xFFFFFF00; }, kMusic0,
         "its records: sound 00000000 00000003"},
        {"samples outside", [](SoundFiles& f) { f.group().wave_offset = 0xFFFFFF00; }, kMusic0, "sound 40 won't"},
        {"kept elsewhere", [](SoundFiles& f) { f.group().path = f.file(0).path; }, kMusic0, "sound 40 won't"},
        {"no volume", [](SoundFiles& f) { f.sound(40).volume = 0; }, kMusic0,
         "sound 40 won't be heard: its volume is 0"},
        {"a note's volume", [](SoundFiles& f) { f.note(0).volume = 0; }, kMusic0,
         "sound 40 won't be heard: its note's volume is 0"},
        {"a wave too long", [](SoundFiles& f) { f.wave().format.end = 0xFFFFFFFF; }, kMusic0, "sound 40 won't"},
        {"a wave's channels", [](SoundFiles& f) { f.wave().format.channels = 9; }, kMusic0, "sound 40 won't"},
        {"no music file", [](SoundFiles& f) { f.music[0].clear(); }, kEffect40, "sound 0 won't be heard"},
        {"other blocks", [](SoundFiles& f) { f.music[0] = f.archive; }, kEffect40, "RSAR, version 256, has no block"},
        {"no known file", [](SoundFiles& f) { f.music[0].assign(64, 0); }, kEffect40,
         "????, version 0, has no block HEAD"},
        {"another format", [](SoundFiles& f) { f.stream().format.format = 3; }, kEffect40, "its samples have format 3"},
        {"a rate too high", [](SoundFiles& f) { f.stream().format.rate[0] = 2; }, kEffect40, "its rate is 163072"},
        {"a loop behind the end", [](SoundFiles& f) { f.stream().format.loop_start = SoundFiles::kFrames; }, kEffect40,
         "its loop is wrong"},
        {"too many blocks", [](SoundFiles& f) { f.stream().blocks = 0x10000; }, kEffect40, "its samples are cut off"},
        {"no blocks", [](SoundFiles& f) { f.stream().blocks = 0; }, kEffect40, "its blocks don't fit"},
        {"music cut off", [](SoundFiles& f) { f.music[0].resize(20000); }, kEffect40, "its samples are cut off"},
        {"a score's start", [](SoundFiles& f) { f.score().start = 0xFFFFFFFF; }, kMusic0 + kEffect40,
         "sound 103 won't be heard whole: it leads out of its file"},
        {"a score's bank", [](SoundFiles& f) { f.score().bank = 1; }, kMusic0 + kEffect40,
         "sound 103 won't be heard: a table has no entry 1"},
        {"a bank's waves", [](SoundFiles& f) { f.item(2).wave_offset = 0xFFFFFF00; }, kMusic0 + kEffect40,
         "sound 103 won't be heard: the archive doesn't hold its file 5"},
        {"a bank's notes", [](SoundFiles& f) { f.item(2).wave_offset = f.group().wave_size; }, kMusic0 + kEffect40,
         "sound 103 won't be heard whole: its instrument 0 has no such note (its samples are cut off)"},
        {"a bank's entry", [](SoundFiles& f) { f.instrument().type = 9; }, kMusic0 + kEffect40,
         "its instrument 0 has no such note (its bank has an entry of type 9)"},
        {"cut off", [](SoundFiles& f) { f.archive.resize(f.archive.size() / 4); }, kMusic0, "sound 40 won't"},
    };
    for (auto& c : cases) {
        SoundFiles files;
        c.damage(files);
        // The capture closes before anything is played, so the lines must come from loading:
        // problems are told then and not at the first request.
        testing::internal::CaptureStderr();
        load(files);
        std::string log = testing::internal::GetCapturedStderr();
        EXPECT_NE(log.find(c.log), std::string::npos) << c.what << ": " << log.substr(0, 300);
        sound->play_music(0);
        sound->play_sound(40);
        EXPECT_EQ(heard(), c.heard) << c.what;
        // Without the update sound 40 would count as started in this frame, and the next case
        // could not play it.
        next_frame();
    }
}

// Each is right in its own way, or leaves out what can be found elsewhere.
TEST_F(GameSound, ArchivesThatDifferAreHeardAsWell) {
    static constexpr u32 kWaves = 3, kBank = 5, kOffset = SoundReference::kOffset;
    // Each case changes the archive in a way that still allows all sounds to be found. The format
    // is that of the effects' waves, and the loudness is the share of their level that should
    // arrive on the left.
    struct {
        const char* what;
        void (*change)(SoundFiles&);
        Wave::Format format = Wave::kBits16;
        f64 loudness = 1;  // of the effects
    } cases[] = {
        {"nothing", [](SoundFiles&) {}, Wave::kAdpcm},
        {"a header that counts no blocks",
         [](SoundFiles& f) {
             auto& header = SoundFiles::open(SoundBlock{f.archive}.at<SoundFileHeader>(0));
             // The header gives neither a number of blocks nor usable sizes, so the blocks have to
             // be found by their places and their own heads.
             header.header_size = 16, header.block_count = 0, header.version = 0x0104, header.size = 0;
             for (u32 at : {16, 24, 32}) SoundFiles::open(SoundBlock{f.archive}.at<SoundBlockPlace>(at)).size = 0;
         }},
        {"paths to nothing",
         [](SoundFiles& f) {
             f.file(kWaves).path = {kOffset};
             f.group().path = {kOffset, 0, 0, f.file(0).path.offset + 7};
         }},
        {"paths of what the files were made from",
         [](SoundFiles& f) {
             // One character into the first path leaves a name that isn't in the list of files.
             // The waves are in the archive all the same and must be found there.
             f.group().path = f.file(kWaves).path = {kOffset, 0, 0, f.file(0).path.offset + 1};
         }},
        {"music in another folder", [](SoundFiles& f) { f.first_name = "/sound/Music 0"; }},
        {"files without a place", [](SoundFiles& f) { f.file(kWaves).places = f.file(kBank).places = {}; }},
        {"a first place that isn't there",
         [](SoundFiles& f) {
             // There is neither a group 9 nor an item 9, and still the files are items of the one
             // group, where a search finds them.
             SoundReference none = f.add(ArchivePlace{9, 9});
             f.file(kWaves).places = f.file(kBank).places = f.add_table({none, none});
         }},
        {"another group",
         [](SoundFiles& f) {
             // An empty group takes number 0 and the real one becomes 1, so the places of files 3
             // to 5 are rewritten to group 1, items 0 to 2.
             SoundReference used = f.info().table(f.tables().groups).entries[0];
             f.tables().groups = f.add_table({f.add(ArchiveGroup{}), used});
             for (u32 i : {3, 4, 5}) f.file(i).places = f.add_table({f.add(ArchivePlace{1, i - 3})});
         }},
        {"waves in another group than their notes",
         [](SoundFiles& f) {
             ArchiveGroup second = f.group();
             // The copies for the second group are made before the next line clears the originals,
             // so they keep the offsets of the waves while the first group keeps only the notes.
             second.items = f.add_table({f.add(f.item(0)), f.add(f.item(2))});
             for (u32 i : {0, 2}) f.item(i).wave_offset = f.item(i).wave_size = 0;
             SoundReference first = f.info().table(f.tables().groups).entries[0];
             f.tables().groups = f.add_table({first, f.add(second)});
         }},
        {"music inside the archive",
         [](SoundFiles& f) {
             // The place of the new file is the old end of the archive, counted from the group's
             // data, so it must be worked out before the insertion. The records are looked up
             // again afterwards, since the bytes may have moved.
             u32 start = u32(f.archive.size()) - f.group().data_offset, size = u32(f.music[0].size());
             f.archive.insert(f.archive.end(), f.music[0].begin(), f.music[0].end());
             const SoundReference* items = f.info().table(f.group().items).entries;
             f.group().items = f.add_table({items[0], items[1], items[2], f.add(ArchiveItem{0, start, size})});
             f.file(0).path = {};
             f.file(0).places = f.add_table({f.add(ArchivePlace{0, 3})});
         }},
        {"offsets from the files' block", [](SoundFiles& f) { f.group().data_offset = f.group().wave_offset = 0; }},
        {"a group in a file of its own",
         [](SoundFiles& f) {
             // The group's bytes move into the file of music 2, which this test doesn't play. The
             // old place is zeroed, so a loader that still read there would find no waves.
             f.group().path = f.file(2).path;
             f.music[2].assign(f.archive.begin() + f.files_start(), f.archive.end());
             std::fill(f.archive.begin() + f.files_start(), f.archive.end(), 0);
         }},
        {"samples that count from the group's",
         [](SoundFiles& f) {
             for (u32 i : {0, 1}) f.wave(i).data_offset = f.wave(i).data_offset + f.item(0).wave_offset;
         },
         Wave::kAdpcm},
        {"other kinds",
         [](SoundFiles& f) { f.sound(0).kind = f.sound(103).kind = 3, f.sound(40).kind = ArchiveSound::kStream; }},
        {"no players", [](SoundFiles& f) { f.tables().players = {}; }},
        {"no volumes",
         [](SoundFiles& f) {
             // Here no sound has a volume, so 0 means that none is stated and all play in full. A
             // single 0 among other volumes silences its sound, as the test of damaged files
             // shows.
             for (u32 i = 0; i < SoundFiles::kSounds; ++i) f.sound(i).volume = 0;
         }},
        {"no volumes of notes, in the middle",
         [](SoundFiles& f) {
             f.note(0).volume = f.note(1).volume = 0;
             // Without volumes the notes lose their side as well and play in the middle, where
             // each side gets the square root of one half. With 64 of 127 for the sound, effect 40
             // arrives at about 0.356 * 8000 = 2851.
             f.sound(40).volume = f.sound(72).volume = 64;
         },
         Wave::kBits16, std::sqrt(0.5) * 64 / 127},
        {"a loop without an end", [](SoundFiles& f) { f.stream().format.end = 0; }},
        {"music of many tracks",
         [](SoundFiles& f) {
             // Only the first of the ten tracks has a level, so the left side must be made from
             // that one.
             Recording music{{10, std::vector<s16>(SoundFiles::kFrames)}, Wave::kBits16, kSampleRate, 0};
             music.channels[0].assign(SoundFiles::kFrames, kMusic0);
             f.music[0] = make_stream(music);
         }},
    };
    for (auto& c : cases) {
        SoundFiles files(c.format);
        c.change(files);
        testing::internal::CaptureStderr();
        load(files);
        std::string log = testing::internal::GetCapturedStderr();
        // The space behind the number makes the search exact. Other sounds may be reported, since
        // the unused ones are of kind 0 in each archive.
        for (const char* number : {"0", "40", "72", "103"})
            EXPECT_EQ(log.find(std::string("sound ") + number + " "), log.npos) << c.what;
        struct {
            u32 number;
            f64 level;
        } expected[] = {{40, c.loudness * kEffect40}, {72, c.loudness * kEffect72}, {103, SoundFiles::kNotes}};
        for (auto& e : expected) {
            sound->play_sound(e.number);
            // ADPCM loses some precision, so its levels may be off by 12, where plain samples only
            // allow for rounding.
            EXPECT_NEAR(heard(2), e.level, c.format == Wave::kAdpcm ? 12 : 1) << c.what << ", sound " << e.number;
            sound->stop_sound(e.number);
            heard();
        }
        sound->play_music(0);
        EXPECT_EQ(heard(2), kMusic0) << c.what;
        sound->stop_music();
        heard();
        next_frame();
    }
}

TEST_F(GameSound, DamagedArchivesAreNeverReadBeyondTheirEnd) {
    const SoundFiles good(Wave::kAdpcm);
    SoundFiles files = good;
    testing::internal::CaptureStderr();
    // Only the headers and the first 0x200 bytes of the files are damaged, which keeps the number
    // of rounds down. If the length is unchanged, the good rest is put back behind them; a shorter
    // text stays cut off, so that a missing end is tried as well.
    each_damaged(
        {good.archive.begin(), good.archive.begin() + good.files_start() + 0x200}, [&](const std::string& damaged) {
            files.archive.assign(damaged.begin(), damaged.end());
            if (damaged.size() == good.files_start() + 0x200)
                files.archive.insert(files.archive.end(), good.archive.begin() + damaged.size(), good.archive.end());
            load(files);
            for (u32 number : {0, 40, 72, 103}) sound->play_sound(number);
            heard(3);
            next_frame();
            // Frees the copies of this round, which would otherwise pile up until TearDown().
            forget_files();
        });
    testing::internal::GetCapturedStderr();
}

TEST_F(GameSound, StreamsStayInsideTheirFile) {
    auto* files = static_cast<PreloadedSoundArchive*>(sound->manager->archive);
    OnGuestStack<PreloadedFileStream> buffer;
    // A stream is built in the caller's buffer, and 31 bytes are one too few for it.
    EXPECT_EQ(files->open_stream(buffer, 31, 0, 4), nullptr);
    PreloadedFileStream* stream = files->open_stream(buffer, 32, 8, 8);
    ASSERT_TRUE(stream);
    const u8* bytes = files->data + 8;
    // Origin 0 counts from the start, 1 from the place of the last seek and 2 backwards from the
    // end. Reading doesn't move that place, so the second row reads from 0 again, and in the
    // fourth row 3 + 2 gives 5. With the stream's 8 bytes, 2 from the end is 6. The rows build on
    // each other and must keep their order.
    struct {
        s32 offset, origin;
        u32 count, read, from;
    } reads[] = {{0, 0, 4, 4, 0}, {0, 1, 4, 4, 0}, {3, 0, 9, 5, 3},  {2, 1, 9, 3, 5},         {2, 2, 2, 2, 6},
                 {0, 2, 1, 0, 0}, {9, 0, 1, 0, 0}, {-4, 0, 8, 0, 0}, {0, 0, 0xFFFFFFFF, 8, 0}};
    for (auto& r : reads) {
        u8 target[16];
        stream->seek(r.offset, r.origin);
        ASSERT_EQ(stream->read(target, r.count), r.read);
        EXPECT_EQ(std::memcmp(target, bytes + r.from, r.read), 0);
    }
    // A stream is cut to what the file holds: two bytes are left here, and none behind the end in
    // the next line.
    EXPECT_EQ(files->open_stream(buffer, 32, files->file_reader.image_size - 2, 100)->size(), 2u);
    EXPECT_EQ(files->open_stream(buffer, 32, 0xFFFFFFFF, 100)->size(), 0u);
    EXPECT_EQ(files->open_ext_stream(buffer, 32, "tones", 4, 4)->size(), 4u);
    EXPECT_EQ(files->open_ext_stream(buffer, 32, "others", 4, 4), nullptr);
}

TEST_F(GameSound, SoundFilesAreLoadedOnceUnderTheirNames) {
    struct Entry {
        Ptr<char> path, name;
    };
    constexpr Address kFiles = 0x8023C5F8;
    constexpr Global<SoundFileMap> files{0x802D62E8};
    // The guest's list holds guest pointers, so its texts have to lie in guest memory and not
    // among the test's own constants.
    auto text = [](const char* characters) { return std::strcpy(static_cast<char*>(game_new(32)), characters); };
    char *music = text("sound/stage1.stream"), *music_path = text("2#sound/stage1.stream");
    // The first file doesn't exist and is left out, the next two names share one path, and the
    // empty entry ends the list. That makes two files in the map, found by their names and not by
    // their paths.
    Entry entries[] = {
        {text("2#sound/none.bin"), text("missing")}, {music_path, music}, {music_path, text("sounds.bin")}, {}};
    Entry before[std::size(entries)];
    std::memcpy(before, at(kFiles), sizeof before);
    // The list is replaced before the file system and the map are set up, and loading then goes by
    // the new entries. The old bytes go back at the end, because this memory is shared with other
    // tests.
    std::memcpy(at(kFiles), entries, sizeof entries);
    game_folder = sample_game();
    file_system_static_init();
    sound_file_map_static_init();

    EXPECT_EQ(sound_load_data(sound), 1);
    EXPECT_EQ(files->size(), 2u);
    EXPECT_TRUE(files->find(music));
    EXPECT_TRUE(files->find("sounds.bin"));
    sound->play_music(0);
    EXPECT_TRUE(sound->manager->music_handle->sound);
    for (u32 effect = kSoundMove; effect <= kSoundScrollAlarm; ++effect) {
        sound->play_sound(effect);
        EXPECT_TRUE(sound->manager->effect_handles[effect].sound) << effect;
        // Each effect is stopped before the next one, so that a full player can't refuse it.
        sound->stop_sound(effect);
    }
    std::memcpy(at(kFiles), before, sizeof before);
}

TEST_F(GameSound, TheSampleHasMusicForEveryNumber) {
    game_folder = sample_game();
    file_system_static_init();
    sound_file_map_static_init();
    sound_load_data(sound);
    // Each number replaces the music before it, so a filled handle shows that the archive has a
    // sound that can be played for it.
    for (u32 number = 0; number < 18; ++number) {
        sound->play_music(number);
        EXPECT_TRUE(sound->manager->music_handle->sound) << number;
    }
}
