#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/vec2.h"

struct EffectBurstEnemy;
struct ModelInstanceB;

// The flickering light that a lost EffectBurstEnemy leaves behind when the stage changes its look.
struct BurstAfterglow : FrameworkObject {
    static constexpr Address kTable = 0x80241668;

    Ptr<LockedList> changes;  // of scale and brightness
    be_u32 unused_116;
    Ptr<ModelInstanceB> model;
    be_f32 scale, brightness;
    Vec2 position;

    void construct(EffectBurstEnemy* vent);
    void* destroy(s32 flag);
    void update();
};
static_assert(sizeof(BurstAfterglow) == 140);
