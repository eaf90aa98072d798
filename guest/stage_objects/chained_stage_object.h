#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;
struct StageScriptTarget;
struct TreeObject;

// One of the lights that a StageScriptTarget sends out. It circles around the player until it is told to leave, or to
// snatch an option: it then flies off with that one and all that follow it.
struct ChainedStageObject : StageObject {
    static constexpr Address kTable = 0x8023E648;

    enum PursuePhase : s32 { kSpeedingUp = 0, kCircling = 1, kBreakingOff = 100, kLeaving = 101 };
    enum SnatchPhase : s32 { kCurveStart, kOnCurve, kFlyingAway };

    Member state_function;
    Ptr<StageScriptTarget> creator;
    Ptr<ModelInstance> model;
    Ptr<ModelInstanceB> attachment;  // the option that it took
    Ptr<TreeObject> target;
    Ptr<TaskNode> owned;  // deleted with it; null in the game
    be_f32 heading, speed, turn_rate;
    be_s32 delay_a;     // like delay_b it takes a random number and has no effect
    be_s32 turn_timer;  // until the next choice of turn_step
    be_f32 turn_step;   // how fast the turn rate changes
    be_s32 delay_b;
    be_s32 wait_frames;               // it only flies on
    be_s32 command;                   // 1: leave
    Vec2 curve_start, curve_control;  // of the flight to the option, where the curve ends
    be_f32 curve_t, curve_length, curve_step;

    void construct(StageScriptTarget* creator, PlayStage* owner, const Vec2& position, f32 heading);
    void* destroy(s32 flag);

    void start(TreeObject* target);  // after its first frame
    void set_command(s32 command_) { command = command_; }

    void update();
    void state_setup();
    void state_intro();
    void state_pursue();
    void state_snatch();

private:
    void steer();
    void begin_curve();
    bool target_is_there();
    void follow_curve();
    void take_option(f32 flown);
    void done();
};
static_assert(sizeof(ChainedStageObject) == 284 && offsetof(ChainedStageObject, heading) == 220 &&
              offsetof(ChainedStageObject, curve_start) == 256 && offsetof(ChainedStageObject, curve_step) == 280);
