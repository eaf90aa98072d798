#pragma once

#include "guest/stage_objects/solid_shooter.h"

// One of a ring of turrets that act as ground. They come in from all sides, circle the middle of the screen and stop
// the stage; those that are left when their time is up fly off.
struct MapBoundsEnemy : SolidShooter {
    static constexpr Address kTable = 0x8023FF68;

    Vec2 scale;  // negative: mirrored
    u8 open;
    be_s32 shots_left;
    be_s32 countdown;  // of the attack's phases, then of its wreck
    be_f32 angle;      // on the circle
    be_f32 drift;      // of its wreck
    be_f32 speed;      // in pixels along the circle; negative: the other way round
    be_f32 radius;
    be_s32 stay_frames;
    Ptr<LockedList> tasks;  // always empty

    void construct(PlayStage* owner, const Vec2& position, const Vec2& scale, s32 stay_frames, f32 angle, f32 speed);
    void* destroy(s32 flag);

    void update();
    void state_appear();
    void state_reach_orbit();
    void state_attack();
    void state_dying();

private:
    bool is_upright();
    void move_to_orbit();
    void follow_orbit();
    bool sees_player();
    Vec2 muzzle();
};
static_assert(sizeof(MapBoundsEnemy) == 248 && offsetof(MapBoundsEnemy, angle) == 224);
