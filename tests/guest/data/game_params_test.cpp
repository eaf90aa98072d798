#include "guest/data/game_params.h"
#include "tests/support/cached_files.h"
#include "tests/support/damaged.h"

#include <gtest/gtest.h>

namespace {

constexpr char kPath[] = "2#parameters.txt";

std::string gauge() {
    std::string items;
    for (be_s32& item : game_params->gauge_items) items += std::to_string(item) + " ";
    return items;
}

}  // namespace

TEST(GameParams, FileOverridesDefaults) {
    CachedFiles files;
    files.put(kPath, "");
    load_game_params();
    EXPECT_EQ(game_params->drop_interval, 16);
    EXPECT_EQ(game_params->unlock_frames, 120 * 3600);
    EXPECT_EQ(game_params->aim_away_distance, 96 * 96);
    EXPECT_EQ(game_params->rotated_projectiles, 1);
    EXPECT_EQ(gauge(), "1 7 17 26 36 38 0 ");

    files.put(kPath,
              "bullet_speed = 3 ; a comment\r\n"
              "bullet_speed = 1.5, 7\r\n"
              "drop_interval 5\r\n"
              "bullet_limit =\r\n"
              "hold_fire_distance=-10\r\n"
              "rotated_projectiles = no\r\n"
              "mirrored = 2\r\n"
              "unlock_minutes = 2\r\n"
              "value_c = 0\r\n"
              "gauge = shield, , speed,nonsense,beam\r\n");
    load_game_params();
    EXPECT_EQ(game_params->bullet_speed, 1.5f);
    EXPECT_EQ(game_params->drop_interval, 16);
    EXPECT_EQ(game_params->bullet_limit, 128);
    EXPECT_EQ(game_params->hold_fire_distance, 100);
    EXPECT_EQ(game_params->rotated_projectiles, 0);
    EXPECT_EQ(game_params->mirrored, 1);
    EXPECT_EQ(game_params->unlock_frames, 7200);
    EXPECT_EQ(game_params->unused_88[2], 1);
    EXPECT_EQ(gauge(), "38 1 26 0 36 38 0 ");
}

TEST(GameParams, GaugeHoldsSixItems) {
    CachedFiles files;
    files.put(kPath, "gauge = speed, speed, speed, speed, speed, speed, shield, shield, shield\r\n");
    load_game_params();
    EXPECT_EQ(gauge(), "1 1 1 1 1 1 0 ");
    EXPECT_EQ(game_params->unused_148[0], 0);
}

TEST(GameParams, DamagedFilesChangeNothingElse) {
    constexpr Global<be_u32> next{0x802E8F04};
    CachedFiles files;
    next = 0x12345678u;
    each_damaged(
        "bullet_speed = 1.5\r\nunlock_minutes = 99999999999\r\nfade_frames = \"30\"\r\n"
        "gauge = speed, missile, spread, beam, helper, shield, front\r\n",
        [&](const std::string& bytes) {
            files.put(kPath, bytes);
            load_game_params();
            ASSERT_EQ(next, 0x12345678u);
            ASSERT_EQ(game_params->gauge_items[6], 0);
        });
}
