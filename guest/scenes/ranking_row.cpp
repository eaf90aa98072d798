/*
 * Builds a line of the ranking from five text objects and keeps them in step with the row. The row
 * itself holds only a place, a key and a colour; update hands these to the columns and then ticks
 * the list that owns them.
 */
#include "guest/scenes/ranking_row.h"

#include "guest/kernel/runtime_library.h"
#include "guest/menus/menu_items.h"
#include "guest/menus/string_label.h"

#include <algorithm>

constexpr Text kNumberFormat{0x80399150}, kScoreFormat{0x80399138};
constexpr ProgressFormats kProgressFormats{{0x80399148}, {0x8039913C}, {0x80245ED8}};
constexpr u32 kLastKind = 5;

constexpr Table<be_f32> kColumnX{0x80231238};
constexpr Constant<f32> kColumnY{0x8039CE30};
constexpr Constant<f32> kWideProgress{0x8039CE58}, kWideProgressShift{0x8039CE5C};

GUEST_FUNCTION(8009EF40, RankingRow::construct)
void RankingRow::construct(u32 number, u32 progress_a, u32 progress_b, u32 score, const GameString& name_, u32 kind) {
    DrawObject::construct();
    vtable = kTable;
    // Copied before the label is made, because the label gets the address of this copy and shows
    // whatever it holds later.
    name = name_;
    char number_text[64], score_text[64];
    game_sprintf(number_text, kNumberFormat, number);
    game_sprintf(score_text, kScoreFormat, score);
    auto add = [&](Column column, const char* text) { columns[column] = make_label(text, {0, 0}, kSmallFont); };
    add(kNumber, number_text);
    add(kProgress, progress_text(kProgressFormats, progress_a, progress_b).c_str());
    add(kScore, score_text);
    // Kinds beyond the last name share it: 7 is shown as entry 5.
    add(kKind, kKindNames[std::min(kind, kLastKind)]);
    columns[kName] = create<StringLabel>(&name);
    texts = make_parallel_list(0);
    for (DrawObject* column : columns) texts->append(column);
}

GUEST_FUNCTION(800A2FC0, RankingRow::destroy)
void* RankingRow::destroy(s32 flag) {
    // The texts go before the name, since one of them points at it.
    delete_node(texts);
    name.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800A2DC0, RankingRow::update)
void RankingRow::update() {
    // A hidden row doesn't tick its texts, and they keep their old places until it is shown again.
    if (is_hidden()) return;
    for (u32 i : times(kColumns)) {
        f32 x = kColumnX[i];
        if (i == kProgress) {
            auto* progress = cast<TextObject>(columns[i]);
            // A progress text at least kWideProgress wide starts further left, to make room for
            // its extra characters.
            if (progress && progress->layout().x >= kWideProgress) x -= kWideProgressShift;
        }
        columns[i]->set_position(get_position() + Vec2{x, kColumnY});
        columns[i]->set_key(get_key());
        columns[i]->set_colour(get_colour());
    }
    texts->tick();
}

StringLabel* RankingRow::name_label() { return static_cast<StringLabel*>(&*columns[kName]); }
