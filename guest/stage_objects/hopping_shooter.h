#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// Each class that hops has its own.
struct HoppingNumbers {
    Constant<Member> setup, wait, wait_at_left, act, act_from_left;
    Constant<f32> zero, unit, model_scale, weight;
    Constant<f32> right_entry, left_entry;  // how far it has to have come
    Constant<f32> upside_down;              // its model's angle then
    Constant<f32> gun_height, gun_height_upside_down;
    Constant<f32> speed, first_fall, fastest_fall, fastest_fall_up, gravity;
    Constant<f32> slow_enough_to_stop, standing_up_speed;
    s32 hopping, stopping;  // animations
};

// What two enemies have in common: they hop along the ground, or upside down along a ceiling, turn round at walls, and
// stop now and then at the top of a hop to fire. Each class adds its numbers, begin(), land() and fire(), and the
// fields wall_pause and carries_item.
template<class Shooter> struct HoppingShooter : StageObject {
    enum Phase : s32 { kSettingOff = 0, kHopping = 1, kStopped = 10, kStandingUp = 15 };

    struct Sweep {
        be_f32 angle, step;
        be_s32 shots_left, interval;
    };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    be_s32 from_left;  // it stays hidden until the left end of the field is near
    u8 on_ceiling;
    u8 ready_to_fire;
    be_s32 bounce;
    be_s32 wait_frames;

    void construct(PlayStage* owner, const Vec2& position, u8 on_ceiling, const PlacementRecord* record);  // or none

    void update();
    void setup();
    void wait_on_screen();
    void act();
    Vec2 muzzle_point();

protected:
    void shoot(f32 angle);
    void sweep(Sweep& sweep);
    void stand_up();

private:
    Shooter* self() { return static_cast<Shooter*>(this); }
    void act_in_phase();
    void hop();
    void rise();
};
