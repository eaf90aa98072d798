#pragma once

#include "guest/kernel/framework_object.h"

// Owns the members of a formation. Whoever shoots all of them gets an item.
struct FormationGroup : FrameworkObject {
    static constexpr Address kTable = 0x802424A8;

    Ptr<LockedList> members;
    be_s32 live;  // members that weren't shot, those that have left the field included

    void construct();

    void attach(TaskNode* member);
    s32 member_gone();  // a member was shot -> whether it was the last one
    void update();
};
static_assert(sizeof(FormationGroup) == 120);
