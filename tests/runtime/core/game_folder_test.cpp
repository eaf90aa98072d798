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
