/*
 * Checks how the text file of rankings fills both sets of tables in the save data, and that it
 * does so only while the player has none. Lines are read in order, ten to a table.
 */
#include "guest/scenes/ranking_tables.h"

#include "guest/saves/save_data.h"
#include "tests/support/cached_files.h"

#include <gtest/gtest.h>

#include <string>

namespace {

class RankingTables : public testing::Test {
protected:
    void load(const std::string& lines) {
        std::string text;
        for (char c : lines) text += c == '\n' ? "\r\n" : std::string(1, c);
        files.put("2#rankings.txt", text);
        ranking_tables_load();
    }

    CachedFiles files;
};

}  // namespace

TEST_F(RankingTables, ComeFromTheirFileOnce) {
    save_data->construct();
    std::string lines = "// a remark\n\n";
    for (u32 i = 0; i < 60; ++i)
        lines += std::to_string(1000 - i) + " PLAYER" + std::to_string(i) + "LONG 2 4 V rest\n";
    load("900 SHORT 1\n" + lines);
    SaveData::RankingRecord first = save_data->rankings[0][0], last = save_data->rankings[4][9];
    EXPECT_STREQ(first.name, "PLAYER0L");
    EXPECT_EQ(first.score, 1000u);
    EXPECT_EQ(first.progress_a, 1u);
    EXPECT_EQ(first.progress_b, 4u);
    EXPECT_EQ(first.kind, 3u);
    EXPECT_EQ(last.score, 951u);
    EXPECT_EQ(save_data->old_rankings[4][9].score, 951);
    EXPECT_EQ(save_data->online_user.flags, 0u);  // they lie behind the tables
    EXPECT_EQ(save_data->online_used, 0);

    // Even with one flag alone, neither set takes the 5 from the new file, and both flags are set
    // afterwards.
    for (u32 flags : {3, 1, 2}) {
        save_data->rankings_filled = flags;  // one of them may be damaged
        load("5 OTHER 1 1 C\n");
        EXPECT_EQ(save_data->rankings[0][0].score, 1000u) << "the player's own stay";
        EXPECT_EQ(save_data->old_rankings[0][0].score, 1000);
        EXPECT_EQ(save_data->rankings_filled, 3u);
    }
}
