#pragma once

#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"

struct FormationGroup;
struct PaletteCycle;

// One of a line: they fly in one behind the other, turn off towards the middle, turn back and leave the way they came.
struct FormationEnemyA : StageObject {
    static constexpr Address kTable = 0x8023F760;

    enum Phase : s32 { kComing, kTurnedOff, kStraightOn, kLeaving };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<FormationGroup> group;
    Ptr<PaletteCycle> palette;
    be_u32 unused_212;
    be_f32 speed;
    be_f32 heading;
    be_f32 side;  // 1 or -1: to which side it turns off; 0 before
    be_s32 wait_frames;
    FireTimer fire_timer;

    void construct(PlayStage* owner, FormationGroup* group, const Vec2& position, s32 index);

    void update();
    void init();
    void fly();

private:
    void steer();
    void turn(f32 by, f32 distance);
};
static_assert(sizeof(FormationEnemyA) == 244 && offsetof(FormationEnemyA, speed) == 216);
