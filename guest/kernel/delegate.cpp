/*
 * Makes the nodes that are queued in lists to act later, and the lists that group them. A node's
 * run does its work and calls finish on itself: delegates after one call, waiting nodes only once
 * their condition holds. Targets are kept as plain pointers, so they have to live until the node
 * has run.
 */
#include "guest/kernel/delegate.h"

#include "guest/kernel/heap.h"

namespace {

constexpr Constant<Member> kResume{0x8029EC30}, kPause{0x8029EC3C}, kFinish{0x8029EC48}, kClear{0x8029EC54};

// Nothing makes these, but the game's tables know them.
struct TwoArgumentDelegate : ArgDelegate {
    be_u32 second_argument;

    void run() {
        member.call<void, u32, u32>(target, argument, second_argument);
        finish();
    }
};
static_assert(sizeof(TwoArgumentDelegate) == 40);

}  // namespace

GUEST_FUNCTION(80018770, TwoArgumentDelegate::run)

void Delegate::construct(void* target_, const Member& member_) {
    TaskNode::construct(kTable);
    target = target_;
    member = member_;
}

GUEST_FUNCTION(800BA970, Delegate::run)
GUEST_FUNCTION(8007C050, Delegate::run)
GUEST_FUNCTION(800187C0, Delegate::run)
GUEST_FUNCTION(80018800, Delegate::run)
void Delegate::run() {
    member.call(target);
    finish();
}

void ArgDelegate::construct(void* target_, const Member& member_, u32 argument_) {
    TaskNode::construct(kTable);
    target = target_;
    member = member_;
    argument = argument_;
}

GUEST_FUNCTION(8009C8A0, ArgDelegate::run)
GUEST_FUNCTION(8007BFB0, ArgDelegate::run)
GUEST_FUNCTION(8007C000, ArgDelegate::run)
void ArgDelegate::run() {
    member.call<void, u32>(target, argument);
    finish();
}

GUEST_FUNCTION(800BA8E0, ValueNode::run)
void ValueNode::run() {
    // The list is only looked at, once in each run; one that is empty from the start ends the wait
    // on the first run.
    if (list->empty()) finish();
}

GUEST_FUNCTION(80012A60, ListNode::construct)
void ListNode::construct(s32 value_) {
    TaskNode::construct(kTable);
    value = value_;
}

GUEST_FUNCTION(800BB400, ListNode::run)
void ListNode::run() {
    // Counts down before the test: a value of 2 goes to 1, 0 and -1 and finishes on the third run,
    // while 0 finishes on the first.
    if (--value < 0) finish();
}

ListNode* wait(s32 frames) { return create<ListNode>(frames); }

GUEST_FUNCTION(800BA2C0, wait_until_empty)
ValueNode* wait_until_empty(LockedList* list) {
    // ValueNode has no construct of its own, so the base is constructed by hand with the table of
    // ValueNode, and the list is set afterwards.
    auto* node = static_cast<ValueNode*>(game_new(sizeof(ValueNode)));
    node->TaskNode::construct(ValueNode::kTable);
    node->list = list;
    return node;
}

// The cast picks the overload without an argument, since two functions share the name.
GUEST_FUNCTION(80015010, *static_cast<Delegate* (*)(void*, const Member&)>(call_later))
Delegate* call_later(void* target, const Member& member) { return create<Delegate>(target, member); }

// The argument is fixed here, when the node is made, not when it runs.
ArgDelegate* call_later(void* target, const Member& member, u32 argument) {
    return create<ArgDelegate>(target, member, argument);
}

GUEST_FUNCTION(800B9E20, finish_later)
Delegate* finish_later(TaskNode* target) { return call_later(target, kFinish); }

GUEST_FUNCTION(800B9D80, pause_later)
Delegate* pause_later(TaskNode* target) { return call_later(target, kPause); }

GUEST_FUNCTION(800B9CE0, resume_later)
Delegate* resume_later(TaskNode* target) { return call_later(target, kResume); }

GUEST_FUNCTION(800BA230, clear_later)
Delegate* clear_later(LockedList* target) {
    Delegate* node = call_later(target, kClear);
    // Set after call_later, whose construct has stored kTable.
    node->vtable = Delegate::kListTable;
    return node;
}

LockedList* sequence(std::initializer_list<TaskNode*> steps) {
    auto* list = create<LockedList>(1);
    list->append_all(steps);
    return list;
}

LockedList* together(std::initializer_list<TaskNode*> nodes) {
    LockedList* list = make_parallel_list(1);
    list->append_all(nodes);
    return list;
}
