#pragma once

#include "guest/player_shots/player_projectile.h"

// A strip of light that rises from the firer. It goes through all that it hits, fades, and ends at the ground.
struct PlayerShotF : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023EC90;

    be_f32 length;  // half of it to each side
    be_s32 frames_left;
    u8 upgraded;  // it grows

    void construct(PlayStage* owner, const Vec2& position, s32 upgraded);

    void update();

private:
    bool touches_ground();
    bool strikes_ground(const Vec2i& point);
    void draw();
};
static_assert(sizeof(PlayerShotF) == 188 && offsetof(PlayerShotF, upgraded) == 184);
