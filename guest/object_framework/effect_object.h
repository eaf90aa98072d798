#pragma once

#include "guest/display/model_instance.h"

struct SimpleObject;

enum Explosion : s32 {  // by their animations
    kNoExplosion = 0,
    kFirstPuff = 80,  // of three
    kExplosion = 81,
};

constexpr u32 kExplosionPalette = 321;  // of those that don't keep the textures' colours

// An animation that is shown once and keeps its place in the stage: explosions, smoke, flashes.
struct EffectObject : ModelInstance {
    static constexpr Address kTable = 0x8023E4A8;

    Ptr<PlayStage> owner;

    void construct(PlayStage* owner, u32 image_base);
    void scroll_and_draw();
};
static_assert(sizeof(EffectObject) == 96);

// The stage takes what these make with push_effect.
EffectObject* make_explosion(PlayStage* owner, const Vec2& place, s32 animation = kExplosion);
EffectObject* make_explosion(PlayStage* owner, const Vec2& place, s32 animation, f32 speed, f32 scale);
EffectObject* make_puff(SimpleObject* object, s32 puff, Vec2& point, f32 radius);  // moves the point

// Dust, turned and mirrored by chance.
EffectObject* make_dust(PlayStage* owner, const Vec2& place);
EffectObject* make_scaled_dust(PlayStage* owner, const Vec2& place, f32 speed, f32 scale, f32 mirrored_scale);

// Explosions scattered around a point, one every so many frames, with their sounds. The palette may be null.
LockedList* scatter_explosions(PlayStage* owner, const Vec2& centre, s32 count, s32 interval, const be_u16* palette);

Vec2 random_offset(f32 distance);  // in any direction
