#pragma once

#include "guest/object_framework/stage_object.h"

// Flies in, or out of the ground, and turns for good once it is level with the player.
struct WaveEnemy : StageObject {
    static constexpr Address kTable = 0x80241100;

    enum EmergePhase : s32 { kInGround, kComingOut };
    enum FlightPhase : s32 { kStraightOn, kTurning };

    Member state_function;
    Ptr<ModelInstance> model;
    be_f32 heading, speed;

    void construct(PlayStage* owner, const Vec2& position);

    void update();
    void state_setup();
    void state_emerge();
    void state_flight();

private:
    void start_flying(const Member& flight);
    void leave_ground();
    void steer();
};
static_assert(sizeof(WaveEnemy) == 212);
