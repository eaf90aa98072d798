#include "guest/data/file_manager.h"
#include "guest/saves/save_data.h"
#include "guest/sound/sound_actions.h"
#include "runtime/audio/mixer.h"
#include "runtime/core/game_folder.h"
#include "tests/support/sample_game.h"
#include "tests/support/sound.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <vector>

namespace {

constexpr u32 kFrame = kSampleRate / 60;

// An archive of level tones, which tell by their sum what plays: the sample's three sounds of music loop, two effects
// last for half a second.
struct Archive {
    static constexpr u32 kSounds = 128, kMusic = 3, kFrames = kSampleRate / 2;

    SoundArchiveHeader header{SoundArchiveHeader::kMagic, SoundArchiveHeader::kVersion, 0, 0,
                              sizeof(SoundArchiveHeader), offsetof(Archive, data) - sizeof(SoundArchiveHeader)};
    SoundArchiveInfo info{kSounds, 1, 5};
    SoundFilePosition positions[kSounds];
    SoundGroupInfo group{5, 0, offsetof(Archive, data), 0, offsetof(Archive, samples), 0};
    SoundItemInfo items[5];
    SoundData data[5];
    be_s16 samples[5][kFrames];

    Archive() {
        for (SoundFilePosition& position : positions) position = {~0u, 0};
        constexpr u32 kNumbers[] = {0, 1, 2, 40, 72};
        for (u32 i = 0; i < 5; ++i) {
            positions[kNumbers[i]] = {0, i};
            items[i] = {0, i * u32(sizeof(SoundData)), 0, i * u32(sizeof samples[i]), 0};
            data[i] = {1, kFrames, i < kMusic ? 0 : kFrames};
            for (be_s16& sample : samples[i]) sample = s16(1000 << i);
        }
    }
};
constexpr s16 kMusic0 = 1000, kMusic1 = 2000, kEffect40 = 8000, kEffect72 = 16000;

class GameSound : public testing::Test {
protected:
    SoundInterface* sound = create_sound();
    Archive* archive = ::new (heap_b_alloc(sizeof(Archive))) Archive;

    void load(u32 size = sizeof(Archive)) {
        OnGuestStack<SoundFileMap> files;
        (*files)["tones"] = {"tones", reinterpret_cast<u8*>(archive), size};
        sound_manager_setup(sound->manager, files, "tones");
    }
    void SetUp() override {
        load();
        next_frame();
    }
    void TearDown() override {
        delete_node(sound);
        heard(10);
    }

    // What is heard after some frames of the game.
    static s16 heard(u32 frames = 1) {
        std::vector<s16> output(2 * kFrame * frames);
        mix(output.data(), kFrame * frames);
        return output.back();
    }
    void next_frame() { sound->run(); }
};

}  // namespace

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
    EXPECT_EQ(heard(), 0);
    sound->stop_all_effects();
    sound->play_sound(72);
    EXPECT_EQ(heard(), kEffect72);
}

TEST_F(GameSound, AHandleIsEmptyWhenItsSoundHasEndedOrWasStopped) {
    SoundHandle* handle = sound->manager->effect_handles + 40;
    sound->play_sound(40);
    EXPECT_TRUE(handle->sound);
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
    sound->stop_sound(40);
    sound->set_effects_volume(0.5f);
    EXPECT_EQ(heard(2), kEffect72 / 2);
}

TEST_F(GameSound, VolumesActWithoutTheUpdate) {
    sound->play_music(0);
    sound->play_sound(40);
    EXPECT_EQ(heard(), kMusic0 + kEffect40);
    sound->set_music_volume(0.5f);
    sound->set_effects_volume(0.25f);
    EXPECT_EQ(heard(), kMusic0 / 2 + kEffect40 / 4);
    sound->set_music_volume(NAN);
    sound->set_effects_volume(1e9f);
    EXPECT_EQ(heard(), kEffect40);
}

TEST_F(GameSound, AFadeIsTheOldMusicsOwn) {
    sound->set_music_volume(0.5f);
    sound->play_music(0);
    heard();
    sound->fade_music(20);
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
    steps->run();
    EXPECT_TRUE(steps->empty());
    EXPECT_EQ(heard(2), kEffect40);
    sound->set_music_volume(1);
    EXPECT_EQ(heard(), kEffect40 + kMusic1);
    steps->append(sound->make_stop_music_action());
    steps->run();
    EXPECT_EQ(heard(), kEffect40);
    EXPECT_EQ(sound->music_stopped, 1);
    steps->destroy(1);
}

TEST_F(GameSound, DamagedArchivesAreSilentWhereTheyAreDamaged) {
    struct {
        const char* what;
        void (*damage)(Archive&);
        s16 heard;
        u32 size = sizeof(Archive);
    } cases[] = {
        {"nothing", [](Archive&) {}, kMusic0 + kEffect40},
        {"another form", [](Archive& a) { a.header.magic = 0x12345678; }, 0},
        {"another version", [](Archive& a) { a.header.version = 2; }, 0},
        {"an empty file", [](Archive&) {}, 0, 0},
        {"tables outside", [](Archive& a) { a.header.info_offset = 0xFFFFFFF0; }, 0},
        {"labels outside", [](Archive& a) { a.header.label_size = 0xFFFFFFF0; }, 0},
        {"too many sounds", [](Archive& a) { a.info.sound_count = 0x20000001; }, 0},
        {"no such group", [](Archive& a) { a.positions[0].group = 1; }, kEffect40},
        {"no such item", [](Archive& a) { a.positions[40].index = 5; }, kMusic0},
        {"items outside", [](Archive& a) { a.group.first_item = 0xFFFFFFFF; }, 0},
        {"data outside", [](Archive& a) { a.items[0].data_offset = 0xFFFFFF00; }, kEffect40},
        {"data at the end", [](Archive& a) { a.items[0].data_offset = sizeof a - offsetof(Archive, data) - 4; }, kEffect40},
        {"kept elsewhere", [](Archive& a) { a.group.external_path = 64; }, 0},
        {"no frames", [](Archive& a) { a.data[0].frames = 0; }, kEffect40},
        {"too many frames", [](Archive& a) { a.data[3].frames = 0xFFFFFFFF; }, kMusic0},
        {"a loop behind the end", [](Archive& a) { a.data[0].loop_start = Archive::kFrames + 1; }, kEffect40},
        {"three channels", [](Archive& a) { a.data[0].channels = 3; }, kEffect40},
        {"cut off", [](Archive&) {}, kMusic0, sizeof(Archive) / 2},
    };
    for (auto& c : cases) {
        ::new (archive) Archive;
        c.damage(*archive);
        testing::internal::CaptureStderr();
        load(c.size);
        bool named = testing::internal::GetCapturedStderr().find("tones") != std::string::npos;
        EXPECT_TRUE(named || c.heard) << c.what;
        sound->play_music(0);
        sound->play_sound(40);
        EXPECT_EQ(heard(), c.heard) << c.what;
        next_frame();
    }
}

TEST_F(GameSound, StreamsStayInsideTheirFile) {
    auto* files = static_cast<PreloadedSoundArchive*>(sound->manager->archive);
    OnGuestStack<PreloadedFileStream> buffer;
    EXPECT_EQ(files->open_stream(buffer, 31, 0, 4), nullptr);
    PreloadedFileStream* stream = files->open_stream(buffer, 32, 8, 8);
    ASSERT_TRUE(stream);
    const u8* bytes = reinterpret_cast<u8*>(archive) + 8;
    struct {
        s32 offset, origin;
        u32 count, read, from;
    } reads[] = {{0, 0, 4, 4, 0}, {0, 1, 4, 4, 0}, {3, 0, 9, 5, 3}, {2, 1, 9, 3, 5}, {2, 2, 2, 2, 6},
                 {0, 2, 1, 0, 0}, {9, 0, 1, 0, 0}, {-4, 0, 8, 0, 0}, {0, 0, 0xFFFFFFFF, 8, 0}};
    for (auto& r : reads) {
        u8 target[16];
        stream->seek(r.offset, r.origin);
        ASSERT_EQ(stream->read(target, r.count), r.read);
        EXPECT_EQ(std::memcmp(target, bytes + r.from, r.read), 0);
    }
    EXPECT_EQ(files->open_stream(buffer, 32, sizeof(Archive) - 2, 100)->size(), 2u);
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
    auto text = [](const char* characters) { return std::strcpy(static_cast<char*>(game_new(32)), characters); };
    char *archive_path = text("2#sound/sounds.bin"), *missing_path = text("2#sound/none.bin");
    Entry entries[] = {{missing_path, text("missing")}, {archive_path, text("again")},
                       {archive_path, text("sounds.bin")}};
    std::memcpy(at(kFiles), entries, sizeof entries);
    game_folder = sample_game();
    file_system_static_init();
    sound_file_map_static_init();

    EXPECT_EQ(sound_load_data(sound), 1);
    EXPECT_EQ(files->size(), 2u);
    EXPECT_TRUE(files->find("again"));
    EXPECT_TRUE(files->find("sounds.bin"));
    sound->play_music(0);
    EXPECT_TRUE(sound->manager->music_handle->sound);
    for (u32 effect = kSoundMove; effect <= kSoundScrollAlarm; ++effect) {
        sound->play_sound(effect);
        EXPECT_TRUE(sound->manager->effect_handles[effect].sound) << effect;
    }
    std::memset(at(kFiles), 0, sizeof entries);
}
