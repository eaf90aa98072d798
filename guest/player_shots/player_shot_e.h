#pragma once

#include "guest/player_shots/player_projectile.h"

// The wall of light: nothing stops it, not even the ground.
struct PlayerShotE : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023ECF0;

    Ptr<ModelInstanceB> model;
    u8 upgraded;

    void construct(PlayStage* owner, const Vec2& position, const Vec2& velocity, s32 upgraded);

    void update();
};
static_assert(sizeof(PlayerShotE) == 184 && offsetof(PlayerShotE, upgraded) == 180);
