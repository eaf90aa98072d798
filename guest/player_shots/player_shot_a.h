#pragma once

#include "guest/player_shots/player_projectile.h"

// The bullet of most weapons. It flies straight on until it hits something, with a flash at the firer's muzzle.
struct PlayerShotA : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023EE58;

    Ptr<SimpleObject> firer;
    Member state_function;
    Ptr<ModelInstance> model;
    Vec2 flash_shift;

    void construct(PlayStage* owner, SimpleObject* firer, const Vec2& position, const Vec2& velocity, s32 kind,
                   const Vec2& flash_shift);

    void update();
    void launch();
    void fly();
};
static_assert(sizeof(PlayerShotA) == 204 && offsetof(PlayerShotA, kind) == 172);
