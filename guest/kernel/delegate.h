#pragma once

#include "guest/kernel/lists.h"

#include <initializer_list>

// Nodes that act once and finish: queued in a sequence list, they say what happens when all before them is done.
//     actions.append_all({wait(30), call_later(this, kOpenHatch), wait(60), finish_later(this)});

// Calls a member function of its target.
struct Delegate : TaskNode {
    static constexpr Address kTable = 0x8029ECD8, kListTable = 0x8029EC98;

    be_u32 unused;
    Ptr<void> target;
    Member member;

    void construct(void* target, const Member& member);
    void run();
};
static_assert(sizeof(Delegate) == 36 && offsetof(Delegate, member) == 24);

// The same with an argument.
struct ArgDelegate : TaskNode {
    static constexpr Address kTable = 0x80244E80;

    Ptr<void> target;
    Member member;
    be_u32 argument;

    void construct(void* target, const Member& member, u32 argument);
    void run();
};
static_assert(sizeof(ArgDelegate) == 36 && offsetof(ArgDelegate, argument) == 32);

// Waits for a list to run empty.
struct ValueNode : TaskNode {
    static constexpr Address kTable = 0x8029EC60;

    Ptr<LockedList> list;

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

ListNode* wait(s32 frames);  // and one frame more
ValueNode* wait_until_empty(LockedList* list);

Delegate* call_later(void* target, const Member& member);
ArgDelegate* call_later(void* target, const Member& member, u32 argument);
Delegate* finish_later(TaskNode* target);
Delegate* pause_later(TaskNode* target);
Delegate* resume_later(TaskNode* target);
Delegate* clear_later(LockedList* target);

// A list of its own that runs them one after the other and ends with the last.
LockedList* sequence(std::initializer_list<TaskNode*> steps);

// The same for what happens side by side.
LockedList* together(std::initializer_list<TaskNode*> nodes);
