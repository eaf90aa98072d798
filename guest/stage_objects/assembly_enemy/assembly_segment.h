#pragma once

#include "guest/stage_objects/assembly_enemy/assembly_body.h"

struct AssemblyLargeEnemy;

// One of the five in the column of an assembly. The middle one opens last.
struct AssemblySegment : AssemblyBody {
    static constexpr Address kTable = 0x80240DF8;

    Ptr<AssemblyLargeEnemy> assembly;
    be_s32 opening_countdown;
    u8 middle;
    u8 destroyed;

    void construct(AssemblyLargeEnemy* assembly, const Vec2& place_in_column, u8 middle);
    void* destroy(s32 flag);
    void update();
    Vec2 world_position();

    void state_start();
    void state_active();

private:
    void open_middle();
    bool stands(const AssemblyRectEntry& part);
    void explode();
};
static_assert(sizeof(AssemblySegment) == 240 && offsetof(AssemblySegment, middle) == 236);
