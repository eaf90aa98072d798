#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"

struct PlayStage;

// A small ship for each life that the player has left after this one.
struct IconRow : TaskNode {
    static constexpr Address kTable = 0x80244294;

    Ptr<PlayStage> owner;
    be_s32 player;  // 0, the only one
    Vec2 position;

    void construct(PlayStage* owner, s32 player, const Vec2& position);

    void draw();  // its update
};
static_assert(sizeof(IconRow) == 32);
