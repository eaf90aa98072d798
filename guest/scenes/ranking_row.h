#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/strings.h"

struct StringLabel;

constexpr Table<Ptr<const char>> kKindNames{0x802457F0};  // of ships; the last is for all of them

// A line of the ranking screen. Whoever moves, colours or hides it does so to its five texts.
struct RankingRow : DrawObject {
    static constexpr Address kTable = 0x80245B90;

    enum Column { kNumber, kProgress, kScore, kName, kKind, kColumns };

    Ptr<LockedList> texts;  // owns the columns
    Ptr<DrawObject> columns[kColumns];
    GameString name;
    u8 unused[20];

    void construct(u32 number, u32 progress_a, u32 progress_b, u32 score, const GameString& name, u32 kind);
    void* destroy(s32 flag);
    void update();

    StringLabel* name_label();  // shows the name, also after it has changed
};
static_assert(sizeof(RankingRow) == 104 && offsetof(RankingRow, name) == 72);
