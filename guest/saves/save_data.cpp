/*
 * Gives the block of saved data its defaults and brings stored values back into their ranges.
 * construct runs the three restore functions, each of which also works alone for its group of
 * settings, then clears progress and rankings. bring_into_range changes the block in place and
 * keeps whatever is already valid. saved_data_reset runs construct on the one block that the game
 * shares.
 */
#include "guest/saves/save_data.h"

#include "guest/platform/clib.h"
#include "runtime/core/loops.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr Text kDefaultName{0x80399068};

constexpr u32 kDefaultButtons[4][4] = {
    {0x200, 0x100, 0x100, 0},
    {0x4000, 0x8000, 0x8000, 0},
    {0x800, 0x400, 0x400, 0},
    {0x400000, 0x800000, 0x800000, 0},
};

}  // namespace

// Whatever isn't set here survives, as the flags of the old rankings and the records of the online service do.
GUEST_FUNCTION(80094F80, SaveData::construct)
void SaveData::construct() {
    for (u32 controller : times(4u)) restore_buttons(controller);
    restore_options();
    restore_adjustments();
    reached_loop = reached_stage = reached_checkpoint = 0;
    play_frames = 0;
    valid = 1;
    rankings_filled = 0;
    for (OldRankingRecord& record : each(old_rankings[0], kDifficulties * kRanks)) {
        // The record is cleared as a whole, so its flags are taken out first and put back
        // afterwards.
        u32 flags = record.flags;
        record = {};
        record.flags = flags;
    }
    online_user = {};
    std::memset(rankings, 0, sizeof rankings);
    online_used = 0;
}

void SaveData::restore_buttons(u32 controller) {
    for (u32 action : times(4u)) buttons[controller][action] = kDefaultButtons[controller][action];
}

void SaveData::restore_options() {
    difficulty = kNormalGame;
    music_volume = effects_volume = 100;
    lives_choice = 1;
    extra_life_choice = 0;
    // Clears the bytes behind the name too: sprintf writes no further than the terminating zero,
    // but the whole field goes into the save file.
    std::memset(player_name, 0, sizeof player_name);
    game_sprintf(player_name, "%s", kDefaultName);
}

void SaveData::restore_adjustments() {
    screen_width = screen_height = 100;
    screen_x = screen_y = texts_x = texts_y = gauge_x = gauge_y = 0;
}

void SaveData::bring_into_range() {
    // A volume of 250 becomes 100 and one of -5 becomes 0; a value within its range stays.
    auto limit = [](be_s32& value, Range range) { value = std::clamp<s32>(value, range.lowest, range.highest); };
    limit(difficulty, {0, kDifficulties - 1});
    limit(music_volume, kVolumes);
    limit(effects_volume, kVolumes);
    limit(lives_choice, kLivesChoices);
    limit(extra_life_choice, kExtraLifeChoices);
    // With all 16 bytes filled, reading the name would run on into screen_width.
    player_name[std::size(player_name) - 1] = 0;
    limit(screen_width, kScreenSizes);
    limit(screen_height, kScreenSizes);
    limit(screen_x, kScreenPlaces);
    limit(screen_y, kScreenPlaces);
    limit(texts_y, kTextsPlaces);
    limit(gauge_y, kGaugePlaces);
    texts_x = gauge_x = 0;  // nothing moves them sideways
    // As a byte, 256 would count as 0, so larger values stop at 255 instead of starting over.
    for (be_u32* part : {&reached_stage, &reached_checkpoint}) *part = std::min<u32>(*part, 0xFF);  // compared as bytes

    // The place of a damaged ranking goes to those behind it.
    for (auto& table : rankings) {
        // remove_if keeps the order of the remaining records, so the table stays best first. If
        // the third of ten is damaged, the fourth to tenth move up one place and the last becomes
        // empty. Damaged means a kind of 5 or more, or a name without a zero in its 12 bytes.
        auto* rest = std::remove_if(std::begin(table), std::end(table), [](const RankingRecord& record) {
            return record.kind >= kKinds || !std::memchr(record.name, 0, sizeof record.name);
        });
        std::fill(rest, std::end(table), RankingRecord{});
    }
}

GUEST_FUNCTION(800AFBB0, saved_data_reset)
void saved_data_reset() { save_data->construct(); }
