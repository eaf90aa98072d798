#pragma once

#include "guest/player_shots/attached_model.h"
#include "guest/player_shots/player_projectile.h"

// The beam. While fire is held it grows out of its firer, up to the ground, for sixteen frames at most; then it flies
// on. It goes through all that it hits, and up and down with its firer to the end.
struct PlayerShotB : PlayerProjectile, ShotKind {
    static constexpr Address kTable = 0x8023EE00;

    enum Width : s32 { kThin = 1, kWide = 2 };

    Vec2 last_firer_position;
    Ptr<SimpleObject> firer;
    be_s32 length;  // to the right of its position, in pixels
    be_s32 growth;  // left to it
    be_s32 released;
    be_s32 width;
    be_s32 contacts;  // of its tip with the ground
    Ptr<AttachedModel> flash;

    void construct(PlayStage* owner, SimpleObject* firer, s32 width);

    void update();

private:
    void grow(f32 firer_step);
    bool fly_on();  // false when it is used up
    void press_against(const Vec2& tip, u32 ground);
    void end();
    void spark_along();
    void draw();
};
static_assert(sizeof(PlayerShotB) == 212 && offsetof(PlayerShotB, kind) == 172);
