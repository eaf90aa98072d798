#include "runtime/core/game_folder.h"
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
