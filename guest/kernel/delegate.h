#pragma once

#include "guest/kernel/lists.h"

// Nodes that act once and finish: queued in a sequence list, they say what happens when all before them is done.

// Calls a member function of its target.
struct Delegate : TaskNode {
    static constexpr Address kTable = 0x8029ECD8, kListTable = 0x8029EC98;

    be_u32 unused;
    Ptr<void> target;
    Member member;

    static Delegate* create(TaskNode* target);      // finishes the target
    static Delegate* create_b(TaskNode* target);    // lets it run again
    static Delegate* create_c(TaskNode* target);    // pauses it
    static Delegate* create_d(LockedList* target);  // deletes the list's nodes

    void run();
};
static_assert(sizeof(Delegate) == 36 && offsetof(Delegate, member) == 24);

// Waits for a list to run empty.
struct ValueNode : TaskNode {
    static constexpr Address kTable = 0x8029EC60;

    Ptr<LockedList> list;

    static ValueNode* create(LockedList* list);

    void run();
};
static_assert(sizeof(ValueNode) == 20);

// Waits: a value of n finishes on run n + 1.
struct ListNode : TaskNode {
    static constexpr Address kTable = 0x8029EE78;

    be_s32 value;

    void construct(s32 value);

    void run();
};
static_assert(sizeof(ListNode) == 20);
