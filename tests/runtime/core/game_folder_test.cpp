#include "runtime/core/game_folder.h"
#include "runtime/core/executable.h"
#include "runtime/core/files.h"
#include "tests/support/sample_game.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

TEST(GameFolder, TheNearestPlaceThatHoldsAGameWins) {
    TemporaryFolder root;
    std::string program = root.path + "/build/bin", elsewhere = root.path + "/elsewhere";
    for (const char* folder : {"build", "build/bin", "build/bin/game", "elsewhere", "elsewhere/game", "game"})
        root.make_folder(folder);
    EXPECT_EXIT(find_game_folder("", {program, elsewhere}), testing::ExitedWithCode(1), "No game folder found");

    root.write("elsewhere/game/tmd.bin", "");
    EXPECT_EQ(find_game_folder("", {program, elsewhere}), elsewhere + "/game");
    root.write("game/tmd.bin", "");
    EXPECT_EQ(find_game_folder("", {program, elsewhere}), root.path + "/game");
    root.write("build/bin/game/tmd.bin", "");
    EXPECT_EQ(find_game_folder("", {program, elsewhere}), program + "/game");

    EXPECT_EQ(find_game_folder(elsewhere + "/game", {program}), elsewhere + "/game");
    EXPECT_EXIT(find_game_folder(elsewhere, {program}), testing::ExitedWithCode(1), "elsewhere.*no tmd.bin");
}

TEST(GameFolder, OneProgramAtATimePlaysInIt) {
    TemporaryFolder root;
    game_folder = root.path;
    lock_game_folder();
    EXPECT_EXIT(lock_game_folder(), testing::ExitedWithCode(1), "is running already");
}

TEST(GameFolder, AnExecutableWithoutAllOfItsDataEndsTheStart) {
    constexpr std::size_t kSizes = 0x90, kFirstData = 7;
    TemporaryFolder folder;
    std::string path = folder.path + "/main.dol";
    std::string image = read_host_file(sample_game() + "/main.dol");
    for (u32 size : {0u, 0x1000u, 0x100000u, 0x16D2E0u}) {
        be_u32 word = size;
        image.replace(kSizes + 4 * kFirstData, sizeof word, reinterpret_cast<char*>(&word), sizeof word);
        folder.write("main.dol", image);
        EXPECT_EXIT(executable_load(path), testing::ExitedWithCode(1), "main.dol is damaged") << size;
    }
}

TEST(GameFolder, AnotherEditionOfTheGameIsToldByItsInitialisers) {
    constexpr std::size_t kAddress = 0x48 + 4 * 7, kSize = 0x90 + 4 * 7, kInitialisers = 0x100 + 0x320;
    const std::string sample = read_host_file(sample_game() + "/main.dol");
    auto with_word = [](std::string image, std::size_t place, be_u32 word) {
        return image.replace(place, sizeof word, reinterpret_cast<char*>(&word), sizeof word);
    };
    TemporaryFolder folder;
    std::string path = folder.path + "/main.dol";
    auto load = [&](const std::string& image) {
        folder.write("main.dol", image);
        executable_load(path);
        std::_Exit(0);
    };

    std::string further = with_word(with_word(sample, kAddress, 0x80230020), kSize, 0x18FFE0);
    EXPECT_EXIT(load(further), testing::ExitedWithCode(1), "main.dol is from another edition");
    EXPECT_EXIT(load(with_word(sample, kAddress, 0x8022FFE0)), testing::ExitedWithCode(1), "another edition");
    for (u32 i = 1; i <= 8; ++i) further = with_word(further, kInitialisers - 4 * i, 0x4E800020);
    EXPECT_EXIT(load(further), testing::ExitedWithCode(1), "another edition") << "code lies before the table";
    std::string longer = sample;  // by a text that lies behind the table
    longer.insert(kInitialisers + 0x1A0, 32, '\0').resize(sample.size());
    EXPECT_EXIT(load(longer), testing::ExitedWithCode(1), "another edition");

    // A right copy names the initialisers of the console's libraries too, before and after the game's own.
    std::string right = sample;
    right.insert(kInitialisers, with_word("0123", 0, 0x800C9990)).erase(kInitialisers + 0x1A0, 4);
    EXPECT_EXIT(load(right), testing::ExitedWithCode(0), "");
    executable_load(sample_game() + "/main.dol");  // all of them wrote to the same memory
}
