#pragma once

#include "guest/player_shots/player_projectile.h"

// The wave: it grows with its animation, and ends at the first thing that it hits.
struct PlayerShotC : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023EDA8;

    Ptr<ModelInstance> model;
    u8 upgraded;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, s32 upgraded);

    void update();
};
static_assert(sizeof(PlayerShotC) == 184 && offsetof(PlayerShotC, upgraded) == 180);
