#pragma once

#include "guest/data/difficulty.h"
#include "guest/platform/online.h"
#include "runtime/core/call.h"

// What the game keeps between sessions: options, progress and rankings. The save file holds this block as it is.
struct SaveData {
    static constexpr u32 kRanks = 10, kKinds = 5;

    // What the options can be.
    struct Range {
        s32 lowest, highest;
    };
    static constexpr Range kVolumes{0, 100}, kLivesChoices{0, 3}, kExtraLifeChoices{0, 3};
    static constexpr Range kScreenSizes{50, 200}, kScreenPlaces{-100, 100};
    static constexpr Range kTextsPlaces{-16, 432}, kGaugePlaces{-444, 18};

    struct OldRankingRecord {
        char name[16];
        be_s32 score, progress_b, progress_a;
        be_u32 kind, flags;
    };

    struct RankingRecord {
        char name[12];
        be_u32 score, progress_b, progress_a;
        be_u32 kind;
        be_u32 flags;  // bit 0: uploaded
    };

    struct OnlineRecord {
        char name[16];
        be_u32 difficulty, kind;
        be_s32 score;  // 0: no record
        be_u32 progress_a, progress_b;
        be_u32 unused[3];
    };

    be_u32 buttons[4][4];  // for each kind of controller, the buttons of the player's four actions
    be_s32 difficulty;
    be_s32 music_volume, effects_volume;
    be_s32 lives_choice;
    be_s32 extra_life_choice;
    char player_name[16];
    be_s32 screen_width, screen_height;  // in percent
    be_s32 screen_x, screen_y;
    be_s32 texts_x, texts_y;  // score and lives
    be_s32 gauge_x, gauge_y;
    be_u32 reached_loop, reached_stage, reached_checkpoint;
    be_u32 play_frames;
    be_u32 unlocked;
    be_u32 valid;            // 0 in a block that was never set up
    be_u32 rankings_filled;  // bits 0 and 1: the two sets of tables have had their first entries
    OldRankingRecord old_rankings[kDifficulties][kRanks];
    DWCUserData online_user;
    OnlineRecord second_own_records[kDifficulties];
    be_u32 request_times[10];  // of the latest online requests, in seconds
    be_u32 played_music;       // a bit for each track
    be_u32 more_pages;         // the stage selection shows all of them
    OnlineRecord uploaded_records[kDifficulties];
    RankingRecord rankings[kDifficulties][kRanks];  // best first
    u8 unused[160];
    u8 online_used;

    void construct();
    void restore_buttons(u32 controller);
    void restore_options();
    void restore_adjustments();
    void bring_into_range();  // what a damaged or foreign file could hold
};
static_assert(sizeof(SaveData) == 4316 && offsetof(SaveData, difficulty) == 64 &&
              offsetof(SaveData, player_name) == 84 && offsetof(SaveData, old_rankings) == 160 &&
              offsetof(SaveData, second_own_records) == 2024 && offsetof(SaveData, uploaded_records) == 2312 &&
              offsetof(SaveData, rankings) == 2552 && offsetof(SaveData, online_used) == 4312);

constexpr Global<SaveData> save_data{0x802D8CB8};

void saved_data_reset();
