#pragma once

#include "guest/display/model_instance_b.h"
#include "guest/object_framework/simple_object.h"

// One of the four blocks that close off the field around an assembly.
struct AssemblyBlock : SimpleObject {
    static constexpr Address kTable = 0x80240D48;

    Member state_function;
    be_s32 number;
    Ptr<ModelInstanceB> model;
    Ptr<LockedList> tweens;  // of its place

    void construct(PlayStage* owner, const Vec2& position, s32 number);
    void* destroy(s32 flag);
    void update();
    void state_start();
};
static_assert(sizeof(AssemblyBlock) == 196);
