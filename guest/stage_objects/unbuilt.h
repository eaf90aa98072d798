#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/vec2.h"
#include "runtime/core/threads.h"

// An object of the stage whose class isn't built yet: it is created by the constructor's address.

struct FormationGroup;
struct PlacementRecord;
struct PlayStage;
struct StageRecord;

// How an argument reaches a guest address: points by the address of a copy.
template<class T> struct GuestArgument {
    T value;
    operator T() const { return value; }
};
template<> struct GuestArgument<const Vec2&> : OnGuestStack<Vec2> {
    GuestArgument(const Vec2& point) : OnGuestStack(point) {}
};

template<u32 size, Address constructor, class... A> struct Unbuilt : TaskNode {
    u8 unused[size - sizeof(TaskNode)];

    void construct(PlayStage* owner, A... arguments) {
        call_address<void, TaskNode*, PlayStage*, A...>(constructor, this, owner, GuestArgument<A>{arguments}...);
    }
};
