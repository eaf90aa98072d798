#include "guest/data/loaded_file.h"
#include "guest/app/video_system.h"
#include "guest/data/file_manager.h"
#include "guest/data/read_error_screen.h"
#include "guest/platform/vi.h"
#include "runtime/core/game_folder.h"
#include "tests/support/cached_files.h"
#include "tests/support/damaged.h"
#include "tests/support/drawn_text.h"
#include "tests/support/offscreen.h"
#include "tests/support/sample_game.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace {

constexpr char kPath[] = "2#parameters.txt", kArchive[] = "content/00000022.app";

// A game folder of its own, with the sample's files.
class LoadedFiles : public testing::Test {
protected:
    TemporaryFolder folder;

    void SetUp() override {
        std::filesystem::copy(sample_game(), folder.path, std::filesystem::copy_options::recursive);
        folder.make_folder("files");
        game_folder = folder.path;
        file_system_static_init();
    }
    void TearDown() override {
        file_manager->destroy(-1);
        read_error_requested = false;
    }

    // Only its entry in the archive changes: where it lies, and how long it is.
    void make_empty(const char* name) {
        ContentFile file;
        ASSERT_EQ(content_file_open(&file_manager->archives[0], name, &file), 0);
        const be_u32 entry[] = {file.offset, file.length};
        std::string archive = folder.read(kArchive), bytes(reinterpret_cast<const char*>(entry), sizeof entry);
        archive.replace(archive.find(bytes) + 4, 4, 4, '\0');
        folder.write(kArchive, archive);
        file_manager->destroy(-1);
        file_system_static_init();
    }
};

std::string content(const char* path) {
    LoadedFile file(path);
    return std::string(reinterpret_cast<char*>(file.data()), file.size());
}

// What the letters of the frame say, the last one pushed being the first of the sorted buffer.
std::string text_on_screen() {
    if (!current_draw_buffer_small) return {};
    auto* letters = create<DrawCommandBuffer>(0x10000);
    for (u32 i = current_draw_buffer_small->count; i--;) {
        be_u32* record = current_draw_buffer_small->index[i].record;
        if (*record == DrawCommandBuffer::kCommand)
            letters->push_command(*reinterpret_cast<DrawCommand*>(record + 1), 0);
    }
    std::string text = DrawnText(*letters).text;
    letters->destroy(1);
    return text;
}

// Loads a file on a thread that goes before this one. -> whether the load returned
bool load_returns(const char* path) {
    constexpr u32 kStack = 16 << 10;
    static u8* stack = static_cast<u8*>(game_new(kStack));  // one for all: none runs once the next has begun
    bool returned = false;
    thread_create(
        [&] {
            content(path);
            returned = true;
        },
        1, address_of(stack) + kStack);
    while (!returned && !read_error_requested) irq_check();  // in a tmpfs each read waits, and others go on
    return returned;
}

}  // namespace

TEST_F(LoadedFiles, FilesComeFromTheCacheAnArchiveOrTheDisc) {
    EXPECT_TRUE(content(kPath).starts_with("; Values of the game's play."));
    folder.write("files/disc.txt", std::string(100, 'd'));
    EXPECT_EQ(content("disc.txt"), std::string(100, 'd'));
    for (const char* path :
         {"disc", "x", "", "#disc.txt", "2#disc.txt", "1#parameters.txt", "7#parameters.txt", "\xFF#a"}) {
        LoadedFile file(path);
        EXPECT_EQ(file.data(), nullptr) << path;
        EXPECT_EQ(file.size(), 0u) << path;
    }
    make_empty("parameters.txt");
    EXPECT_EQ(content(kPath), "");

    CachedFiles files;
    EXPECT_EQ(file_cache->add("disc.txt"), 1u);
    EXPECT_EQ(file_cache->add("missing.txt"), 1u);
    EXPECT_EQ(file_cache->add("disc.txt"), 0u);
    EXPECT_EQ(file_cache->total_size, 100u);
    folder.write("files/disc.txt", "new");
    folder.write("files/missing.txt", "new");
    EXPECT_EQ(content("disc.txt"), std::string(100, 'd'));
    EXPECT_EQ(content("missing.txt"), "new");
}

TEST_F(LoadedFiles, FilesThatDontFitIntoTheCacheAreReadEachTime) {
    CachedFiles files;
    std::vector<void*> blocks;
    for (u32 size = 32 << 20; size >= 32; size /= 2)
        while (void* block = heap_b_alloc(size)) blocks.push_back(block);
    file_cache->add(kPath);
    EXPECT_FALSE(content(kPath).empty());
    EXPECT_EQ(file_cache->total_size, 0u);
    for (void* block : blocks) heap_b_free(block);
}

TEST_F(LoadedFiles, DamagedBlocksEndOnTheReadErrorScreen) {
    ContentFile file;
    ASSERT_EQ(content_file_open(&file_manager->archives[0], "parameters.txt", &file), 0);
    std::string archive = folder.read(kArchive), good = archive.substr(file.offset, file.length);
    std::fstream content_file(folder.path + "/" + kArchive, std::ios::binary | std::ios::in | std::ios::out);
    ASSERT_TRUE(load_returns(kPath));
    int failed = 0;
    each_damaged(good, [&](const std::string& bytes) {
        if (failed == 100) return;
        std::string block = bytes + std::string(good.size() - bytes.size(), '\0');
        content_file.seekp(file.offset).write(block.data(), std::streamsize(block.size())).flush();
        read_error_requested = false;
        bool returned = load_returns(kPath);
        EXPECT_NE(returned, read_error_requested);
        failed += !returned;
    });
    EXPECT_EQ(failed, 100);
}

// In a fresh process, because the screen never ends and needs a display.
TEST_F(LoadedFiles, TheMainThreadShowsThatAWorkerCouldntRead) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    constexpr int kSaysSo = 77;
    static constexpr char kMessage[] = "The game's files can't be read./Close the game and check its folder.";
    constexpr u32 kStack = 16 << 10;
    constexpr int kPatience = 20000;  // frames
    std::filesystem::resize_file(folder.path + "/" + kArchive, 1000);
    auto play = [&] {
        setenv("VI_HZ", "500", 1);
        open_offscreen_display();
        create<VideoSystem>();
        Address stacks = address_of(game_new(2 * kStack));
        thread_create([] { content(kPath); }, 20, stacks + kStack);
        thread_create(
            [&] {
                bool says_so = false;
                for (int frame = 0; frame < kPatience && !says_so; ++frame) {
                    VIWaitForRetrace();
                    says_so = text_on_screen() == kMessage;
                }
                std::filesystem::remove_all(folder.path);
                _exit(says_so ? kSaysSo : 0);
            },
            1, stacks + 2 * kStack);
        for (;;) {
            VIWaitForRetrace();
            read_error_screen_if_requested();
        }
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(kSaysSo), "");
}
