#pragma once

#include "guest/kernel/framework_object.h"

// Says that the game is over, unless the player goes on.
struct StageNoticeObject : FrameworkObject {
    static constexpr Address kTable = 0x80243110;

    Ptr<u8> continued;  // null: there was no question

    void construct(u8* continued);
    void start();
};
static_assert(sizeof(StageNoticeObject) == 116);
