#pragma once

#include "guest/display/model_instance.h"

struct SimpleObject;

enum EffectAnimation : s32 {
    kPuff = 80,  // three of them
    kExplosion = 81,
    kNoExplosion = 0,
};

// An animation that is shown once and keeps its place in the stage: explosions, smoke, flashes.
struct EffectObject : ModelInstance {
    static constexpr Address kTable = 0x8023E4A8;

    Ptr<PlayStage> owner;

    void construct(PlayStage* owner, u32 image_base);
    void scroll_and_draw();
};
static_assert(sizeof(EffectObject) == 96);

// Explosions. The stage takes them with push_effect.
EffectObject* make_effect(PlayStage* owner, const Vec2& place);  // not playing yet
EffectObject* make_explosion(PlayStage* owner, const Vec2& place, s32 animation = kExplosion);

// One of the puffs, somewhere on the circle around the point; the point moves there.
EffectObject* effect_spawn_random(SimpleObject* object, s32 puff, Vec2& point, f32 radius);

// Explosions scattered around a point, one every so many frames, with their sounds. The palette may be null.
LockedList* spawn_model_sequence(PlayStage* owner, const Vec2& centre, s32 count, s32 interval, const be_u16* palette);
