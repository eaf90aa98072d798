#pragma once

#include "guest/player_shots/player_projectile.h"

// A bomb falls in a curve. Where it strikes it explodes, and harms all around it for as long as that goes on.
struct PlayerBomb : PlayerProjectile, MissileKind {
    static constexpr Address kTable = 0x8023EA90;

    enum Phase : s32 { kFalling, kStruck, kExploding };

    Ptr<ModelInstanceB> sprite;
    Ptr<ModelInstance> blast;
    be_s32 upgraded;
    be_f32 fall_step;  // how much faster it falls in each frame

    void construct(PlayStage* owner, const Vec2& position, s32 upgraded);

    void update();

private:
    void fall();
    void show_direction();
    void strike(bool hard);
    void explode();
    void burn();
};
static_assert(sizeof(PlayerBomb) == 192 && offsetof(PlayerBomb, kind) == 172);
