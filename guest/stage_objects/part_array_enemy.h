#pragma once

#include "guest/kernel/vector.h"
#include "guest/object_framework/stage_object.h"

struct PaletteCycle;
struct PlacementRecord;

// A worm: it rises from the ground or the ceiling, and its parts follow the way of its head. Shot, it falls apart.
struct PartArrayEnemy : StageObject {
    static constexpr Address kTable = 0x80241208;
    static constexpr u32 kTrailLength = 256;

    enum EnterPhase : s32 { kLookingOut, kComingOut, kIsOut };
    enum FallPhase : s32 { kWhole, kFalling };  // of its head in fall_phase, of its parts in phase

    struct Part {
        Ptr<ModelInstance> model;
        Vec2 position, velocity;
        be_f32 angle, spin;  // once it has come off
        u8 follows;
    };
    static_assert(sizeof(Part) == 32);

    Member state_function;
    Ptr<ModelInstance> head;
    Ptr<PaletteCycle> palette;
    be_s32 variant;  // which way it turns
    be_f32 heading;
    be_f32 spin;
    be_f32 speed;
    be_u32 part_count;
    be_s32 wait_frames;
    Ptr<Vec2> trail;  // the head's last places, in a ring
    be_u32 newest;
    GuestVector<Part> parts;
    Ptr<LockedList> movements;
    be_f32 trigger;
    be_s32 fall_phase;

    // part_array_enemy.cpp

    void construct(PlayStage* owner, const Vec2& position, s32 part_count, s32 variant, const PlacementRecord* record);
    void* destroy(s32 flag);
    void update();

    void state_wait();
    void state_enter();
    void state_build();
    void state_move();

    // part_array_fall.cpp

    void state_dying();

private:
    void leave_ground();
    void place_models();
    bool has_left();
    void place_parts();

    void start_fall();
    void fly_head();
    void throw_parts();
    void fly_parts();
    void show_parts();
    bool is_gone();
};
static_assert(sizeof(PartArrayEnemy) == 264 && offsetof(PartArrayEnemy, trail) == 232 &&
              offsetof(PartArrayEnemy, trigger) == 256);
