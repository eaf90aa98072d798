#pragma once

#include "guest/object_framework/simple_object.h"

// The shot of all enemies: it flies straight on until it hits something or leaves the field.
//     owner->add_object(create<EnemyBullet>(owner, position, 0, angle_to(player), bullet_speed_scaled(rank_level)));
struct EnemyBullet : SimpleObject {
    static constexpr Address kTable = 0x8023E2E8;

    enum Phase : s32 { kAppearing, kFlying };

    Member state_function;
    Ptr<ModelInstance> model;
    be_s32 variant;  // 0 or 1: how it looks
    u8 shootable;    // on the lowest difficulty but one; the lowest has no bullets at all

    // It finishes at once where it may not exist: when there are too many, or left of the field.
    void construct(PlayStage* owner, const Vec2& position, s32 variant, f32 angle, f32 speed);
    void* destroy(s32 flag);

    void update();
    void state_fly();

private:
    void appear();
};
static_assert(sizeof(EnemyBullet) == 196 && offsetof(EnemyBullet, shootable) == 192);

constexpr Global<be_u32> enemy_bullet_count{0x8039A640};  // with those that finish at once
