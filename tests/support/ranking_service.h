#pragma once

#include "guest/saves/save_data.h"

#include <string>
#include <vector>

// A ranking service that answers, in place of the console's, which has ended. Logging in and each exchange take a few
// frames.
struct RankingService {
    using Record = SaveData::OnlineRecord;

    bool there = false;   // else there is no network, as in the game
    std::string failing;  // the library's function that fails, with this error:
    s32 error_code = 0;
    u32 error_class = 0;
    std::string bad_name;
    u32 own_rank = 0;
    std::vector<Record> rows;

    // What it has been told.
    std::string player;
    u32 category = 0;
    s32 row_limit = 0;
    std::vector<Record> submitted;
    u32 blocks = 0;  // of the game's memory, not yet given back
};
extern RankingService ranking_service;
