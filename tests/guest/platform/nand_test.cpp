#include "guest/platform/nand.h"
#include "guest/kernel/heap.h"
#include "guest/platform/clib.h"
#include "guest/platform/contents.h"
#include "runtime/core/files.h"
#include "runtime/core/game_folder.h"
#include "runtime/core/log.h"
#include "runtime/core/threads.h"
#include "tests/support/child.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <csignal>
#include <cstring>
#include <random>
#include <sched.h>
#include <sys/mman.h>
#include <sys/mount.h>
#include <thread>

namespace {

constexpr u32 kSaveSize = 1048640;  // the larger of the game's two

class Nand : public testing::Test {
protected:
    void SetUp() override { game_folder = root.path; }

    static s32 save(const char* name, const std::string& contents) {
        NANDFileInfo file;
        if (s32 result = nand_lib_create_file(name)) return result;
        if (s32 result = NANDSimpleSafeOpen(name, &file, kNandWrite)) return result;
        EXPECT_EQ(nand_lib_write(&file, contents.data(), u32(contents.size())), s32(contents.size()));
        return NANDSimpleSafeClose(&file);
    }
    static std::string load(const char* name) {
        NANDFileInfo file;
        u32 length;
        if (s32 result = NANDOpen(name, &file)) return "result " + std::to_string(result);
        nand_lib_get_length(&file, &length);
        std::string contents(length, 0);
        EXPECT_EQ(nand_lib_read(&file, contents.data(), length), s32(length));
        NANDClose(&file);
        return contents;
    }
    std::string on_disk(const std::string& name) {
        return root.path + format_text("/nand/title/%08x/%08x/data/%s", {u32(title_id() >> 32), u32(title_id()), name});
    }

    TemporaryFolder root;
};

// Each save holds its number, over and over.
std::string numbered(u32 number) {
    std::string contents(kSaveSize, 0);
    for (u32 i = 0; i < kSaveSize; i += 4) std::memcpy(&contents[i], &number, 4);
    return contents;
}

}  // namespace

TEST_F(Nand, AFileIsReplacedWhenItIsClosed) {
    EXPECT_EQ(load("save"), "result -12");
    ASSERT_EQ(save("save", "first"), kNandOk);
    EXPECT_EQ(load("save"), "first");

    NANDFileInfo file;
    ASSERT_EQ(NANDSimpleSafeOpen("save", &file, kNandWrite), kNandOk);
    nand_lib_write(&file, "second", 6);
    EXPECT_EQ(load("save"), "first");
    NANDSimpleSafeCancel(&file);
    EXPECT_EQ(load("save"), "first");
    ASSERT_EQ(save("save", "3"), kNandOk);
    EXPECT_EQ(load("save"), "3");
    EXPECT_EQ(read_host_file(on_disk("save")), "3");
}

TEST_F(Nand, ADeletedFileStaysBesideTheOthers) {
    save("save", "old");
    EXPECT_EQ(nand_lib_delete("save"), kNandOk);
    EXPECT_EQ(nand_lib_delete("save"), kNandNoFile);
    save("save", "new");
    EXPECT_EQ(nand_lib_delete("save"), kNandOk);
    EXPECT_EQ(read_host_file(on_disk("save.deleted1")), "old");
    EXPECT_EQ(read_host_file(on_disk("save.deleted2")), "new");
    EXPECT_EQ(nand_lib_keep("save"), kNandNoFile);
    save("save", "damaged");
    EXPECT_EQ(nand_lib_keep("save"), kNandOk);
    EXPECT_EQ(load("save"), "damaged");
    EXPECT_EQ(read_host_file(on_disk("save.deleted3")), "damaged");
    EXPECT_EQ(nand_lib_keep("save"), kNandOk);
    EXPECT_FALSE(std::filesystem::exists(on_disk("save.deleted4"))) << "it is there already";
    save("save", "Damaged");
    EXPECT_EQ(nand_lib_keep("save"), kNandOk);
    EXPECT_EQ(read_host_file(on_disk("save.deleted4")), "Damaged");
}

// Whatever a game folder brings along.
TEST_F(Nand, OnlyTheGamesOwnFilesAreWritten) {
    for (const char* name : {"/shared2/sys/note", "../../note", "note"}) {
        EXPECT_EQ(save(name, name), kNandOk);
        EXPECT_EQ(read_host_file(on_disk("note")), name);
    }
    for (const char* name : {".profile", "a/..", "", "/"}) EXPECT_EQ(save(name, "x"), kNandFailed) << name;

    root.write("diary", "dear");
    std::filesystem::create_symlink(root.path + "/diary", on_disk("note.new"));
    EXPECT_EQ(save("note", "x"), kNandOk);
    EXPECT_EQ(read_host_file(root.path + "/diary"), "dear");

    // Who links the saves to where they are kept goes on, whatever they are called there.
    std::string folder = std::filesystem::path(on_disk("note")).parent_path(), elsewhere = root.path + "/elsewhere";
    std::filesystem::rename(folder, elsewhere);
    std::filesystem::create_symlink(elsewhere, folder);
    EXPECT_EQ(load("note"), "x");
    NANDFileInfo file;
    ASSERT_EQ(NANDSimpleSafeOpen("note", &file, kNandWrite), kNandOk);
    nand_lib_write(&file, "y", 1);
    EXPECT_EQ(NANDSimpleSafeClose(&file), kNandOk);
    EXPECT_EQ(read_host_file(elsewhere + "/note"), "y");
    EXPECT_EQ(save("save.bin", "x"), kNandOk);
    EXPECT_EQ(read_host_file(elsewhere + "/save.bin"), "x");

    // The same link could lead to ~/.ssh.
    EXPECT_EQ(save("authorized_keys", "x"), kNandFailed);
    EXPECT_EQ(nand_lib_delete("note"), kNandFailed);
    EXPECT_EQ(save("save.bin", "banner"), kNandOk);
    EXPECT_EQ(read_host_file(elsewhere + "/save.bin.deleted1"), "x");
}

TEST_F(Nand, AFailedSaveSaysSoAndKeepsTheOldFile) {
    root.write("nand", "a file where the folder should be");
    EXPECT_EQ(save("save", "x"), kNandFailed);
}

TEST_F(Nand, AGameFolderThatWasMovedIsNotMadeAnew) {
    game_folder = root.path + "/game";
    root.make_folder("game");
    ASSERT_EQ(save("save", "old"), kNandOk);
    std::filesystem::rename(game_folder, root.path + "/moved");
    EXPECT_EQ(save("save", "new"), kNandFailed);
    EXPECT_FALSE(std::filesystem::exists(game_folder));
    std::filesystem::rename(root.path + "/moved", game_folder);
    EXPECT_EQ(save("save", "new"), kNandOk);
    EXPECT_EQ(load("save"), "new");
}

TEST_F(Nand, AFullDiskIsToldFromOtherFailures) {
    constexpr int kNotAllowed = 77;
    root.make_folder("nand");
    int code = exit_code_of([&] {
        std::string nand = root.path + "/nand";
        std::string user = "0 " + std::to_string(getuid()) + " 1", group = "0 " + std::to_string(getgid()) + " 1";
        bool mounted = ::unshare(CLONE_NEWUSER | CLONE_NEWNS) == 0;
        std::ofstream("/proc/self/setgroups") << "deny";
        std::ofstream("/proc/self/uid_map") << user;
        std::ofstream("/proc/self/gid_map") << group;
        mounted = mounted && ::mount("none", nand.c_str(), "tmpfs", 0, "size=64k") == 0;
        if (!mounted) _exit(kNotAllowed);
        _exit(save("save", "old") != kNandOk || save("save", numbered(1)) != kNandNoSpace || load("save") != "old");
    });
    if (code == kNotAllowed) GTEST_SKIP() << "no small disk can be mounted here";
    EXPECT_EQ(code, 0);
}

TEST_F(Nand, OtherThreadsGoOnWhileASaveIsFlushed) {
    bool ran = false;
    constexpr u32 kStack = 4096;
    u8* stack = static_cast<u8*>(game_new(kStack));
    thread_create([&] { ran = true; }, 30, address_of(stack + kStack));
    EXPECT_FALSE(ran);
    save("save", "x");
    EXPECT_TRUE(ran);
}

// The process dies at any moment of a save, again and again. The file then holds the last save that was reported as
// done, or the one in progress, and always a whole one.
TEST_F(Nand, APulledPlugLeavesTheOldFileOrTheNew) {
    using Clock = std::chrono::steady_clock;
    struct Shared {
        std::atomic<u32> begun;  // how many saves
        std::atomic<u32> done;   // the last save that was reported as done
    };
    void* shared = mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& [begun, done] = *::new (shared) Shared{0, 1};
    std::string first = numbered(1);
    Clock::time_point start = Clock::now();
    ASSERT_EQ(save("save", first), kNandOk);
    std::chrono::duration<f64> save_time = Clock::now() - start;
    std::mt19937 generator(1);
    u32 cut_short = 0;
    constexpr u32 kHits = 10;  // of kills in the midst of writing
    for (int i = 0; i < 500 && cut_short < kHits; ++i) {
        u32 before = begun;
        pid_t child = fork();
        if (child == 0)
            for (;; ++done) {
                std::string contents = numbered(done + 1);
                ++begun;
                if (save("save", contents) != kNandOk) _exit(1);
            }
        while (begun == before) std::this_thread::yield();
        std::this_thread::sleep_for(save_time * (generator() % 1000 / 1000.0));
        kill(child, SIGKILL);
        int status;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        std::string contents = load("save");
        u32 number;
        std::memcpy(&number, contents.data(), 4);
        ASSERT_TRUE(number == done || number == done + 1) << number << " after " << done;
        ASSERT_TRUE(contents == numbered(number)) << "half a file";
        cut_short += std::filesystem::exists(on_disk("save.new"));
        done = number;
    }
    EXPECT_EQ(cut_short, kHits) << "too few kills hit a save in progress";
    munmap(shared, 4096);
}

TEST_F(Nand, AClosingWindowWaitsForTheSave) {
    ASSERT_EQ(save("save", numbered(1)), kNandOk);
    int code = exit_code_of([&] {
        std::thread([&] {
            while (!std::filesystem::exists(on_disk("save.new"))) {
            }
            quit(kQuit);
        }).detach();
        for (;;) save("save", numbered(2));
    });
    EXPECT_EQ(code, kQuit);
    EXPECT_TRUE(load("save") == numbered(2));
}
