#pragma once

#include "guest/player/player_shield.h"

// A bubble around the player, which takes all hits in its place: three of them.
struct BodyShield : PlayerShield {
    static constexpr Address kTable = 0x8023E900;

    be_s32 hits_left;
    be_s32 ground_pause;
    be_u32 ship_kind;

    void construct(PlayerSharedState*, PlayStage*, PlayerObject* player);

    void update();
    u32 state_enter();  // these return 0 when it is used up
    u32 state_guard();

private:
    bool touches_ground();
    void shrink();
};
static_assert(sizeof(BodyShield) == 212);
