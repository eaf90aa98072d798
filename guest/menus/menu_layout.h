#pragma once

#include "guest/kernel/vec2.h"

// Texts that several menus show, and where texts stand.

constexpr Global<Ptr<const char>> difficulty_label{0x80399358};
constexpr Table<Ptr<const char>> kDifficultyNames{0x80247B68}, kControllerNames{0x80247B40};
constexpr Global<Vec2i> menu_origin{0x8039A8D0};  // the title's menu

struct PlacedText {
    Ptr<const char> text;  // null ends a table
    Vec2i place;
};
static_assert(sizeof(PlacedText) == 12);

// The saved plays: the columns of their list and the way back, then the texts around them.
struct RecordListPlaces {
    Vec2i blocks, number, way_back, score, date, stage;
};
constexpr Global<RecordListPlaces> record_list_places{0x8039A8D8};
constexpr Global<PlacedText[8]> record_list_texts{0x80244598};
constexpr Global<PlacedText[4]> record_screen_texts{0x80244638};
constexpr Global<PlacedText[5]> record_screen_choices{0x80244668};
