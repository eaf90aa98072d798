#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/scheduler.h"
#include "guest/kernel/worker.h"
#include "guest/platform/vi.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_dialog_host.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"
#include "runtime/core/game_folder.h"
#include "tests/support/sample_game.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <functional>
#include <map>
#include <sys/resource.h>

namespace {

// What the player saw, and says: the choice for each question, by its beginning; others are left on what is marked.
std::vector<std::string> seen;
std::vector<std::pair<std::string, u32>> answers;
std::function<void()> before_answer;

TaskNode* show_message(SaveDialogHost*, const GameString* text, s32 with_input) {
    seen.push_back(text->c_str());
    return with_input ? wait(0) : wait(10000);
}

TaskNode* ask_question(SaveDialogHost*, const GameString* question, const GameString*, const GameString*,
                       be_s32* answer) {
    seen.push_back(question->c_str());
    if (before_answer) before_answer();
    for (auto& [beginning, choice] : answers)
        if (seen.back().starts_with(beginning)) *answer = choice;
    return wait(0);
}

class Saves : public testing::Test {
protected:
    void SetUp() override {
        std::filesystem::copy(sample_game() + "/tmd.bin", root.path);
        game_folder = root.path;
        seen.clear();
        answers.clear();
        before_answer = nullptr;
        at<be_u32>(SaveDialogHost::kTable + 8)[0] = function_named("show_message")->address;
        at<be_u32>(SaveDialogHost::kTable + 12)[0] = function_named("ask_question")->address;
        setenv("VI_HZ", "1000", 1);
        VIInit();
        scheduler_create();
        start_anew();
    }

    // As after a new start of the program.
    void start_anew() {
        saved_data_reset();
        record_table = create<RecordTable>();
        save_manager = create<SaveManager>();
    }

    // -> whether the task ended in time.
    static bool run(TaskNode* task) {
        auto* list = create<LockedList>(0);
        list->append(task);
        for (int frame = 0; frame < 2000; ++frame) {
            list->tick();
            if (list->empty()) return true;
            workers_wake();
            VIWaitForRetrace();
        }
        return false;
    }
    static bool load() { return run(save_manager->create_watch_task()); }
    static bool save(SaveManager::File file) { return run(save_manager->create_job_task(file, 0)); }

    std::string folder() {
        for (auto& entry : std::filesystem::recursive_directory_iterator(root.path + "/nand"))
            if (entry.path().filename() == "data") return entry.path().lexically_relative(root.path);
        return "";
    }
    static void store_play(u32 slot, u32 size) {
        store_play(slot, size, {.stage = 1, .length = u32(size - sizeof(SavedPlay))});
    }
    // The recording looks like the beginnings of heads.
    static void store_play(u32 slot, u32 size, SavedPlay head) {
        head.head_size = sizeof head;
        if (head.version == 0) head.version = SavedPlay::kVersion;
        std::string play(reinterpret_cast<char*>(&head), sizeof head);
        while (play.size() < size) play += play.size() % 4 == 3 ? char(sizeof head) : '\0';
        record_table->store(slot, play.data(), u32(play.size()));
    }

    // Nothing can be written there until the folder has gone.
    void refuse_writes(const std::string& path) {
        root.make_folder(path + ".new");
        root.write(path + ".new/file", "in the way");
    }

    static bool was_seen(const std::string& beginning) {
        return std::any_of(seen.begin(), seen.end(), [&](auto& text) { return text.starts_with(beginning); });
    }

    std::vector<std::string> kept() {
        std::vector<std::string> names;
        for (auto& entry : std::filesystem::directory_iterator(root.path + "/" + folder()))
            if (entry.path().string().find(".deleted") != std::string::npos) names.push_back(entry.path().filename());
        return names;
    }

    TemporaryFolder root;
};

}  // namespace

GUEST_FUNCTION(F0FE3000, show_message)
GUEST_FUNCTION(F0FE3004, ask_question)

TEST_F(Saves, TheFirstStartMakesThemAndLaterOnesBringThemBack) {
    ASSERT_TRUE(load());
    EXPECT_TRUE(was_seen("Making the file"));
    save_data->music_volume = 30;
    store_play(3, 1000);
    EXPECT_TRUE(save(SaveManager::kData));
    EXPECT_TRUE(save(SaveManager::kRecords));

    start_anew();
    seen.clear();
    ASSERT_TRUE(load());
    EXPECT_FALSE(was_seen("Making the file"));
    EXPECT_EQ(save_data->music_volume, 30);
    ASSERT_EQ(record_table->slot_blocks(3), 4u);
    EXPECT_EQ(record_table->slot_data(3)[999], sizeof(SavedPlay));
}

// Who closes the window loses neither the options, nor how far the journey led, nor a play that couldn't be saved
// before. But what hasn't been read yet must stay.
TEST_F(Saves, WhoLeavesTheGameKeepsEverythingOnceItIsRead) {
    ASSERT_TRUE(load());
    const std::string records = folder() + "/save1.bin";
    refuse_writes(records);
    store_play(3, 1000);
    EXPECT_TRUE(save(SaveManager::kRecords));
    EXPECT_FALSE(save_manager->is_saved(SaveManager::kRecords));
    root.remove(records + ".new");
    save_data->rankings_filled = 3;
    save_data->reached_stage = 4;
    save_manager->keep_data();
    EXPECT_TRUE(save_manager->is_saved(SaveManager::kRecords));

    start_anew();
    save_manager->keep_data();
    ASSERT_TRUE(load());
    EXPECT_EQ(save_data->reached_stage, 4u);
    EXPECT_EQ(record_table->slot_blocks(3), 4u);
}

// The damaged files go only when the player says so, and even then they are kept.
TEST_F(Saves, DamagedFilesAreAskedAbout) {
    ASSERT_TRUE(load());
    save_data->music_volume = 30;
    save(SaveManager::kData);
    std::string file = folder() + "/save0.bin", sound = root.read(file), cut = sound.substr(0, 100);
    root.write(file, cut);

    answers = {{"The saved data is damaged", 0}, {"Play without saving", 1}};
    start_anew();
    ASSERT_TRUE(load());
    EXPECT_FALSE(save_manager->is_enabled());
    EXPECT_EQ(save_data->music_volume, 100);
    EXPECT_TRUE(save(SaveManager::kData));
    EXPECT_EQ(root.read(file), cut);

    answers = {{"The saved data is damaged", 1}};
    start_anew();
    ASSERT_TRUE(load());
    EXPECT_TRUE(save_manager->is_enabled());
    EXPECT_EQ(root.read(file).size(), sound.size());
    EXPECT_EQ(root.read(file + ".deleted1"), cut);
}

// As beside a save that comes from a console.
TEST_F(Saves, AnotherBannerIsMadeAnewWithoutAQuestion) {
    ASSERT_TRUE(load());
    const std::string banner = folder() + "/banner.bin", own = root.read(banner);
    for (const std::string& other : {"Another" + own.substr(7), own.substr(0, 0x72A0)}) {
        root.write(banner, other);
        start_anew();
        seen.clear();
        ASSERT_TRUE(load());
        EXPECT_FALSE(was_seen("The saved data is damaged"));
        EXPECT_TRUE(root.read(banner) == own);
    }
}

// One that was copied by another user, for example.
TEST_F(Saves, AFileThatCantBeOpenedIsntDamaged) {
    ASSERT_TRUE(load());
    save_data->music_volume = 30;
    EXPECT_TRUE(save(SaveManager::kData));
    rlimit usual;
    getrlimit(RLIMIT_NOFILE, &usual);
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    answers = {{"Play without saving?", 0}};
    before_answer = [&] { setrlimit(RLIMIT_NOFILE, &usual); };
    start_anew();
    seen.clear();
    ASSERT_TRUE(load());
    EXPECT_TRUE(was_seen("The saved data can't be reached"));
    EXPECT_FALSE(was_seen("The saved data is damaged"));
    EXPECT_EQ(save_data->music_volume, 30);
}

// One wrong bit costs nothing but itself. Where it keeps the game from taking over the rest, the file stays beside the
// one that is written next.
TEST_F(Saves, ADamagedBitCostsNothingElse) {
    ASSERT_TRUE(load());
    save_data->music_volume = 30;
    for (u32 rank : times(SaveData::kRanks)) save_data->rankings[4][rank].score = 1000 - rank;
    store_play(0, 1000);
    store_play(3, 500);
    store_play(5, 1000);
    for (int start = 0; start < 2; ++start) {
        EXPECT_TRUE(save(SaveManager::kData));
        EXPECT_TRUE(save(SaveManager::kRecords));
        start_anew();
        ASSERT_TRUE(load());
    }
    EXPECT_TRUE(kept().empty()) << "nothing was damaged";

    const std::string data = folder() + "/save0.bin", records = folder() + "/save1.bin";
    const std::string sound_data = root.read(data), sound_records = root.read(records);
    const u32 third_kind = offsetof(SaveData, rankings[4][2].kind) + 3;
    const u32 second_play = offsetof(RecordImage, data) + 4 * kRecordBlockSize;
    struct {
        const char* what;
        SaveManager::File file;
        u32 byte, bit;
        u32 third_score, blocks;  // that the game then has
        u32 copies;
    } cases[] = {
        {"valid", SaveManager::kData, offsetof(SaveData, valid) + 3, 0, 998, 2, 0},
        {"a ranking", SaveManager::kData, third_kind, 3, 997, 2, 1},
        {"the format", SaveManager::kRecords, 3, 0, 998, 2, 0},
        {"a block count", SaveManager::kRecords, 4, 7, 998, 2, 0},
        {"where a play begins", SaveManager::kRecords, second_play, 0, 998, 2, 1},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        const std::string& path = c.file == SaveManager::kData ? data : records;
        std::string damaged = c.file == SaveManager::kData ? sound_data : sound_records;
        damaged[c.byte] ^= char(1 << c.bit);
        root.write(data, sound_data);
        root.write(records, sound_records);
        root.write(path, damaged);
        for (int start = 0; start < 2; ++start) {
            start_anew();
            ASSERT_TRUE(load());
            EXPECT_EQ(save_data->music_volume, 30);
            EXPECT_EQ(save_data->rankings[4][2].score, c.third_score);
            EXPECT_EQ(record_table->slot_blocks(0), 4u);
            EXPECT_EQ(record_table->slot_blocks(3), c.blocks);
            EXPECT_EQ(record_table->slot_blocks(5), 4u);
            EXPECT_EQ(record_table->free_blocks(), s32(kRecordBlocks - 10));
            EXPECT_TRUE(save(c.file));
        }
        ASSERT_EQ(kept().size(), c.copies);
        if (c.copies == 0) continue;
        EXPECT_TRUE(root.read(path + ".deleted1") == damaged);
        root.remove(path + ".deleted1");
    }

    // It isn't written as long as the old one can't be kept, and kept once however often the write fails then.
    std::string damaged = sound_data;
    damaged[third_kind] ^= 8;
    root.write(data, damaged);
    for (const std::string& refused : {data + ".deleted1", data, data}) {
        refuse_writes(refused);
        start_anew();
        seen.clear();
        ASSERT_TRUE(load());
        EXPECT_TRUE(save(SaveManager::kData));
        EXPECT_TRUE(was_seen("The saved data can't be reached"));
        EXPECT_TRUE(root.read(data) == damaged);
        root.remove(refused + ".new");
    }
    EXPECT_EQ(kept().size(), 1u);
}

// A play may come back in another slot, but none is cut or lost.
TEST_F(Saves, NoBitOfTheBlockCountsCostsAPlay) {
    auto plays = [] {
        std::map<u32, std::string> found;
        for (u32 slot : times(kRecordSlots))
            if (u8* data = record_table->slot_data(slot))
                found[reinterpret_cast<SavedPlay*>(data)->score].assign(data, data + record_table->slots[slot].size);
        return found;
    };
    const std::pair<u32, u32> sizes[] = {{0, 1024}, {1, 200}, {4, 300}, {5, 1024}, {8, 2000}};
    for (auto [slot, size] : sizes)
        store_play(slot, size, {.score = slot, .stage = 1, .length = u32(size - sizeof(SavedPlay))});
    auto* whole = static_cast<RecordImage*>(game_new(sizeof(RecordImage)));
    record_table->write_to(whole);
    record_table->read_from(whole);  // in whole blocks
    const auto expected = plays();
    ASSERT_EQ(expected.size(), std::size(sizes));
    constexpr u32 kBits = 8 * offsetof(RecordImage, data);
    constexpr u32 kBehindAll = kBits + 8 * (4000 * kRecordBlockSize + 3) + 1;  // one bit of a head's size
    for (u32 i = 0; i <= kBits; ++i) {
        u32 bit = i < kBits ? i : kBehindAll;
        record_table->destroy(1);
        record_table = create<RecordTable>();
        SaveWatchTask* task = save_manager->create_watch_task();
        task->next_step = SaveWatchTask::kTakeRecords;
        task->buffer = game_new_array(sizeof(RecordImage));
        auto* image = static_cast<u8*>(static_cast<void*>(task->buffer));
        std::memcpy(image, whole, sizeof(RecordImage));
        image[bit / 8] ^= 0x80 >> bit % 8;
        task->step();
        task->destroy(1);
        EXPECT_TRUE(plays() == expected) << "bit " << bit;
    }
    game_delete(whole);
}

// Their heads needn't tell how long they are: a score may be missing, and the first version had other recordings.
TEST_F(Saves, WholePlaysComeBackAsTheyAre) {
    ASSERT_TRUE(load());
    constexpr u32 kLength = 4 * kRecordBlockSize - sizeof(SavedPlay);
    store_play(0, 4 * kRecordBlockSize, {.stage = 1, .loop = 1, .length = kLength});
    for (u32 slot : {1, 2}) store_play(slot, 200);
    store_play(4, 3000, {.version = SavedPlay::kFirstVersion, .first_version_length = 1000, .stage = 1});
    store_play(7, 3000, {.stage = 1, .length = 1000});
    store_play(8, 4 * kRecordBlockSize, {.stage = 1, .loop = 1, .length = kLength});
    std::vector<RecordImage> images(2);
    record_table->write_to(&images[0]);
    EXPECT_TRUE(save(SaveManager::kRecords));
    start_anew();
    ASSERT_TRUE(load());
    record_table->write_to(&images[1]);
    EXPECT_EQ(std::memcmp(&images[0], &images[1], sizeof(RecordImage)), 0);
    EXPECT_TRUE(save(SaveManager::kRecords));
    EXPECT_TRUE(kept().empty());
}

// Who makes room and plays on loses nothing: the next save, whatever it is, brings what was refused before.
TEST_F(Saves, ARefusedSaveIsMadeUpFor) {
    ASSERT_TRUE(load());
    const std::string data = folder() + "/save0.bin", records = folder() + "/save1.bin";
    for (auto& path : {data, records}) refuse_writes(path);
    save_data->music_volume = 30;
    store_play(3, 1000);
    for (auto file : {SaveManager::kData, SaveManager::kRecords}) {
        seen.clear();
        EXPECT_TRUE(save(file));
        EXPECT_TRUE(was_seen("The saved data can't be reached"));
        EXPECT_TRUE(save_manager->is_enabled());
    }

    for (auto& path : {data, records}) root.remove(path + ".new");
    save_data->music_volume = 40;
    EXPECT_TRUE(save(SaveManager::kData));
    start_anew();
    ASSERT_TRUE(load());
    EXPECT_EQ(save_data->music_volume, 40);
    EXPECT_EQ(record_table->slot_blocks(3), 4u);
}

TEST_F(Saves, NothingInThemLeadsOutOfATable) {
    ASSERT_TRUE(load());
    save(SaveManager::kData);
    save(SaveManager::kRecords);
    std::string data = folder() + "/save0.bin", records = folder() + "/save1.bin";
    std::string contents(root.read(data).size(), '\x7F');
    root.write(data, contents);
    contents = root.read(records);
    for (u32 i = 4; i < 44; ++i) contents[i] = '\x7F';
    root.write(records, contents);

    start_anew();
    ASSERT_TRUE(load());
    EXPECT_EQ(save_data->difficulty, 4);
    EXPECT_EQ(save_data->music_volume, 100);
    EXPECT_LT(std::strlen(save_data->player_name), sizeof save_data->player_name);
    EXPECT_EQ(save_data->texts_x, 0);
    EXPECT_EQ(save_data->gauge_x, 0);
    EXPECT_EQ(save_data->rankings[4][9].score, 0u);
    for (u32 slot = 0; slot < kRecordSlots; ++slot) EXPECT_EQ(record_table->slot_blocks(slot), 0u);
}

// Before the saved data has been read, a later save could destroy it: so it is now, or not until the next start.
TEST_F(Saves, WithoutAWritableFolderThePlayerTriesAgainOrPlaysWithoutSaving) {
    std::filesystem::create_directory(root.path + "/nand");
    root.write("nand/title", "in the way");
    EXPECT_TRUE(load());
    EXPECT_TRUE(was_seen("The saved data can't be reached"));
    EXPECT_TRUE(was_seen("Play without saving?"));
    EXPECT_FALSE(save_manager->is_enabled());
    EXPECT_TRUE(save(SaveManager::kData));

    answers = {{"Play without saving?", 0}};
    before_answer = [&] { root.remove("nand/title"); };
    start_anew();
    EXPECT_TRUE(load());
    EXPECT_TRUE(save_manager->is_enabled());
    EXPECT_FALSE(folder().empty());
}

TEST(SaveCatalog, HasTheTextsAboutSaving) {
    auto* banner = static_cast<u8*>(game_new(SaveCatalog::kBannerSize));
    banner[SaveCatalog::kBannerSize - 1] = 7;
    for (u32 variant : {0u, 1u}) {
        auto* catalog = create<SaveCatalog>(banner, 1u, variant);
        EXPECT_EQ(catalog->banner[SaveCatalog::kBannerSize - 1], 7);
        EXPECT_EQ(catalog->text("no_space"), "%d more blocks are needed\nto save, and there is no room.");
        catalog->texts.destroy(-1);
        game_delete(catalog);
    }
    game_delete(banner);
}
