#include "guest/kernel/delegate.h"

#include "guest/kernel/heap.h"

namespace {

constexpr Constant<Member> kResume{0x8029EC30}, kPause{0x8029EC3C}, kFinish{0x8029EC48}, kClear{0x8029EC54};

Delegate* create_delegate(Address table, TaskNode* target, const Member& member) {
    auto* delegate = static_cast<Delegate*>(game_new(sizeof(Delegate)));
    delegate->TaskNode::construct(table);
    delegate->target = target;
    delegate->member = member;
    return delegate;
}

}  // namespace

GUEST_FUNCTION(800B9E20, Delegate::create)
Delegate* Delegate::create(TaskNode* target) { return create_delegate(kTable, target, kFinish); }

GUEST_FUNCTION(800B9CE0, Delegate::create_b)
Delegate* Delegate::create_b(TaskNode* target) { return create_delegate(kTable, target, kResume); }

GUEST_FUNCTION(800B9D80, Delegate::create_c)
Delegate* Delegate::create_c(TaskNode* target) { return create_delegate(kTable, target, kPause); }

GUEST_FUNCTION(800BA230, Delegate::create_d)
Delegate* Delegate::create_d(LockedList* target) { return create_delegate(kListTable, target, kClear); }

GUEST_FUNCTION(800BA970, Delegate::run)
void Delegate::run() {
    member.call(target);
    finish();
}

GUEST_FUNCTION(800BA2C0, ValueNode::create)
ValueNode* ValueNode::create(LockedList* list) {
    auto* node = static_cast<ValueNode*>(game_new(sizeof(ValueNode)));
    node->TaskNode::construct(kTable);
    node->list = list;
    return node;
}

GUEST_FUNCTION(800BA8E0, ValueNode::run)
void ValueNode::run() { if (list->empty()) finish(); }

GUEST_FUNCTION(80012A60, ListNode::construct)
void ListNode::construct(s32 value_) {
    TaskNode::construct(kTable);
    value = value_;
}

GUEST_FUNCTION(800BB400, ListNode::run)
void ListNode::run() { if (--value < 0) finish(); }
