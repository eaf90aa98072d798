#pragma once

#include "guest/display/model_instance_b.h"
#include "guest/object_framework/fire_timer.h"

struct AssemblyLargeEnemy;

// Stands between two segments of an assembly, follows the player with its barrel and fires along it.
struct AssemblyTurret : StageObject {
    static constexpr Address kTable = 0x80240D98;

    Member state_function;
    Ptr<ModelInstanceB> model;
    Ptr<AssemblyLargeEnemy> assembly;
    be_f32 angle;
    u8 firing;
    FireTimer fire_timer;

    void construct(AssemblyLargeEnemy* assembly, const Vec2& place_in_column);
    void update();
    Vec2 world_position();

    void state_start();
    void state_fire();

private:
    void aim();
    void fire(f32 shown_angle);
};
static_assert(sizeof(AssemblyTurret) == 228 && offsetof(AssemblyTurret, firing) == 212);
