#pragma once

#include "guest/player_shots/player_projectile.h"

// The heavy ball: it ends at the first thing that it hits.
struct PlayerShotD : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023ED48;

    Ptr<ModelInstance> model;
    u8 upgraded;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, s32 upgraded);

    void update();
};
static_assert(sizeof(PlayerShotD) == 184 && offsetof(PlayerShotD, upgraded) == 180);
