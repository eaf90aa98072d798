#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/stage_objects/formation_member.h"

// One of two rows that wind around each other: it flies to the left, up and down in a wave.
struct FormationEnemyB : FormationMember {
    static constexpr Address kTable = 0x8023F7D0;

    be_f32 side;        // 1 or -1: up or down first
    be_f32 wave_phase;  // in radians
    Vec2 start;         // the wave's middle
    FireTimer fire_timer;
    be_f32 wave_height, wave_step;

    // Height and step may be 0 for the usual ones.
    void construct(PlayStage* owner, FormationGroup* group, const Vec2& position, s32 delay, f32 side, f32 wave_height,
                   f32 wave_step);

    void init();
    void fly();
};
static_assert(sizeof(FormationEnemyB) == 256 && offsetof(FormationEnemyB, wave_height) == 248);
