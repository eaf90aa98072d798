#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"

struct PlayStage;

// Puffs all around a point for three quarters of a second. The stage takes it with push_effect.
struct EffectBurst : TaskNode {
    static constexpr Address kTable = 0x8023E3C8;

    Ptr<PlayStage> owner;
    Vec2 point;
    be_u32 frames_left;

    void construct(PlayStage* owner, const Vec2& point);
    void update();
};
static_assert(sizeof(EffectBurst) == 32);

EffectBurst* make_effect_burst(PlayStage* owner, const Vec2& point);
