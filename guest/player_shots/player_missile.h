#pragma once

#include "guest/player_shots/player_projectile.h"

// A missile sinks to the ground and runs along it, or it drops in a curve. Some have a twin that does the same upwards.
struct PlayerMissile : PlayerProjectile, MissileKind {
    static constexpr Address kTable = 0x8023EAF0;

    enum Flight : u8 { kAlongGround, kDropping };

    Ptr<ModelInstanceB> model;
    Ptr<const ImageRect> image;
    Member state_function;
    be_s32 dust_countdown;
    u8 upwards;
    u8 bursts;    // where it strikes, into three blasts
    Vec2 feeler;  // from its place to where it feels for the ground
    be_s32 upgraded;
    be_f32 speed;  // dropping, how much faster it falls in each frame
    u8 flight;

    void construct(PlayStage* owner, const Vec2& position, u8 upwards, u8 bursts, s32 upgraded, u8 flight);

    void update() { state_function.call(this); }
    void launch();
    void fly_drop();
    void fly_follow_terrain();
    void detonate();

private:
    void sink();
    void climb();
    void leave_dust();
    bool has_gone();
    void strike(bool hard);
    void add_hit_box();
};
static_assert(sizeof(PlayerMissile) == 224 && offsetof(PlayerMissile, kind) == 172 &&
              offsetof(PlayerMissile, speed) == 216);
