#pragma once

#include "guest/player_shots/player_projectile.h"

// One of the blasts of a bursting missile.
struct MissileBlast : PlayerProjectile {
    static constexpr Address kTable = 0x8023EB50;

    Member state_function;
    Ptr<ModelInstance> model;  // null while it waits
    be_s32 delay;

    void construct(PlayStage* owner, const Vec2& position, s32 delay);

    void update();
    void wait();
    void burn();
};
static_assert(sizeof(MissileBlast) == 192);
