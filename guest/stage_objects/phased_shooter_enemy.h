#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// Flies in, stops where the player is near enough, and turns its two guns around; then it flies off.
struct PhasedShooterEnemy : StageObject {
    static constexpr Address kTable = 0x8023F9E8;

    enum Phase : s32 { kComing, kApproaching, kBraking, kFiring, kLeaving = 11, kLeavingOtherwise = 21 };

    Member state_function;
    Ptr<ModelInstance> model;  // drawn here, before it is moved: the picture is a frame late
    Ptr<PaletteCycle> palette;
    be_s32 departure;  // 0: to one side, 1: to the other, -1: it comes in once more
    be_s32 wait_frames;
    be_u32 unused_216;
    be_f32 model_speed;  // the guns turn with the animation
    be_f32 fire_countdown, fire_rate;
    u8 carries_item;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void* destroy(s32 flag);

    void update();
    void init();
    void run_phase();

private:
    void fire();
    bool has_reached_stop_line();
    void brake();
    void start_firing();
    void stop_firing();
};
static_assert(sizeof(PhasedShooterEnemy) == 236 && offsetof(PhasedShooterEnemy, model_speed) == 220);
