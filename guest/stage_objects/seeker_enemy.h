#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// Dashes at the player again and again: it brakes, turns until the player is in front of it, and darts past.
struct SeekerEnemy : StageObject {
    static constexpr Address kTable = 0x8023F920;

    enum Phase : s32 { kBrake, kTurn, kDash, kSettle };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    u8 carries_item;
    be_f32 heading, heading_rate;
    be_f32 speed;
    be_f32 unused_224;   // always 0
    be_u32 wait_frames;  // the same
    be_s32 dashes_left;
    be_u32 turn_frame, turn_frames;  // 0 frames: it isn't turning
    be_f32 turn_start;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);

    void update();
    void init();
    void steer(f32 cross, f32 angle);
    void fly();

private:
    void show(s32 animation);
    bool manoeuvre(f32 angle);
    bool dash(f32 angle);
};
static_assert(sizeof(SeekerEnemy) == 248 && offsetof(SeekerEnemy, turn_start) == 244);
