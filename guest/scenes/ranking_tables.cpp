/*
 * Fills the two sets of saved rankings from a text file, once each. A bit in rankings_filled
 * records that a set has had its turn, and every usable line of the file becomes the next entry,
 * running on from one difficulty's table into the next.
 */
#include "guest/scenes/ranking_tables.h"

#include "guest/data/tokeniser.h"
#include "guest/platform/os.h"
#include "guest/saves/save_data.h"

namespace {

constexpr Global<Ptr<const char>> ranking_file{0x80398B28};  // a line for each entry, table after table
constexpr Text kKindLetters{0x80398B34}, kCommentMark{0x80398B3C};

constexpr u32 kEntries = kDifficulties * SaveData::kRanks;
constexpr u32 kNameLength = 8;
enum Column { kScore, kName, kProgressA, kProgressB, kKind, kColumns };

// The place of the letter in kKindLetters is the kind: the second letter gives 1. Unknown letters
// give 0.
u32 kind_of(std::string_view letter) {
    auto kind = std::string_view(kKindLetters).find(letter);
    return kind < SaveData::kKinds ? u32(kind) : 0;
}

template<class Record> void fill(Record* entries) {
    u32 count = 0;
    for (const GameString& line : load_text_lines(ranking_file.get(), kShiftJis)) {
        StringVector tokens = tokenize_line(line, 0, kShiftJis);
        if (tokens.empty() || tokens[0].empty()) continue;
        if (std::string_view(tokens[0]).substr(0, 2) == kCommentMark) continue;
        // A short line takes no place in the table; the next good line fills it.
        if (tokens.size() < kColumns) {
            OSReport("%s: no ranking in the line '%s'", ranking_file.get(), line);
            continue;
        }
        Record entry{};
        // copy writes no closing zero; the rest of the name is zero because the whole entry was
        // cleared above.
        std::string_view(tokens[kName]).copy(entry.name, kNameLength);
        entry.score = game_atoi(tokens[kScore].c_str());
        // The file counts this from 1 and the entry from 0, so "1" is stored as 0.
        entry.progress_a = game_atoi(tokens[kProgressA].c_str()) - 1;
        entry.progress_b = game_atoi(tokens[kProgressB].c_str());
        entry.kind = kind_of(tokens[kKind]);
        entry.flags = 1;
        entries[count] = entry;
        if (++count == kEntries) return;
    }
    OSReport("%s has %d rankings of %d", ranking_file.get(), count, kEntries);
}

// Where there are scores without the flag, only the flag is damaged.
template<class Record> void fill_once(u32 flag, Record* entries) {
    if (save_data->rankings_filled & flag) return;
    // Set before the file is read, so a file that is too short isn't tried again on a later call.
    save_data->rankings_filled |= flag;
    if (entries->score == 0) fill(entries);
}

}  // namespace

GUEST_FUNCTION(800705E0, ranking_tables_load)
void ranking_tables_load() {
    fill_once(1, save_data->old_rankings[0]);
    fill_once(2, save_data->rankings[0]);
}
