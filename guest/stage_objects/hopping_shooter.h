#pragma once

#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// What two classes have in common. These enemies hop along the ground, or upside down along a ceiling, and turn round
// at walls. Now and then they stop at the top of a hop to fire. How they bounce and fire is up to each class.
struct HoppingShooter : StageObject {
    // Each class has its own.
    struct Numbers {
        Constant<f32> zero, unit, model_scale, weight;
        Constant<f32> right_entry, left_entry;
        Constant<f32> upside_down;                      // its model's angle then
        Constant<f32> gun_height, gun_height_upside_down;
        Constant<f32> hop_speed, first_fall;
        Constant<f32> fastest_fall, fastest_fall_up, gravity;
        Constant<f32> slow_enough_to_stop, standing_up_speed;
        s32 hopping, stopping;                          // animations
    };

    enum Phase : s32 { kSettingOff = 0, kHopping = 1, kStopped = 10, kStandingUp = 15 };

    struct Sweep {
        be_f32 angle, step;
        be_s32 shots_left, interval;
    };

    Member state_function;
    Ptr<ModelInstance> model;
    Ptr<PaletteCycle> palette;
    be_s32 from_left;      // it stays hidden until the left end of the field is near
    u8 on_ceiling;
    u8 ready_to_fire;
    be_s32 bounce;
    be_s32 pause;

    void update();

protected:
    void begin(PlayStage* owner, const Vec2& position, u8 on_ceiling, const PlacementRecord* record, const Numbers& own);
    void add_pictures(bool carries_item, const Numbers& own);
    bool has_come_near(const Numbers& own);

    // The steps of a hop
    void set_off(const Numbers& own);
    bool is_landing(const Numbers& own);
    void rise(be_s32& wall_pause, const Numbers& own);
    void fall(const Numbers& own);
    void add_body(const Numbers& own);

    void shoot(f32 angle, const Numbers& own);
    void sweep(Sweep& sweep, const Numbers& own);
    void stand_up(const Numbers& own);
    void go_on_hopping(const Numbers& own);
    Vec2 gun(const Numbers& own);
};
static_assert(sizeof(HoppingShooter) == 224 && offsetof(HoppingShooter, pause) == 220);
