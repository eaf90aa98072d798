#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/lists.h"

struct EffectBurstEnemy;

// A speck of dust that circles over its vent as it drifts away, up or down. One sees the circle from the side.
struct BurstParticle : TaskNode {
    static constexpr Address kTable = 0x802416A8;

    Ptr<EffectBurstEnemy> vent;
    FillRect square;
    Vec2 position;
    Vec2 velocity;
    be_s32 frames_left;
    be_f32 angle, radius, spin;

    void construct(EffectBurstEnemy* vent, Rgba colour);
    void update();

private:
    void draw(f32 depth);
};
static_assert(sizeof(BurstParticle) == 72);
