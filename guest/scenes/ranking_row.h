#pragma once

#include "guest/display/draw_object.h"
#include "guest/kernel/strings.h"

// A line of the ranking screen. Whoever moves, colours or hides it does so to its five texts.
struct RankingRow : DrawObject {
    static constexpr Address kTable = 0x80245B90;

    enum Column { kNumber, kProgress, kScore, kName, kKind, kColumns };

    Ptr<LockedList> texts;  // owns the columns
    Ptr<DrawObject> columns[kColumns];
    GameString name;
    u8 unused[20];

    void* destroy(s32 flag);
    void update();
};
static_assert(sizeof(RankingRow) == 104 && offsetof(RankingRow, name) == 72);
