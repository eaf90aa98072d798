#pragma once

#include "guest/platform/os.h"

#include <initializer_list>

// The task protocol: nearly every game object is a TaskNode in an owning list, and lives by its state word.

enum TaskState : s32 {
    kRunning = 0,
    kPaused = 1,    // kept, but not run
    kFinished = 2,  // its list unlinks and deletes it
};

struct TaskNode : Object {
    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;  // the memory is freed only when flag > 0
        using update = Slot<12, void()>;           // once a frame while the node runs
        using late_update = Slot<16, void()>;      // once a frame while skip is 0
    };

    Ptr<TaskNode> next;  // written by the list that holds the node, never by constructors
    be_s32 state;
    u8 skip;

    void construct(Address table) { vtable = table, state = kRunning, skip = 0; }
    void finish() { state = kFinished; }
    void pause() { state = kPaused; }
    void resume() { state = kRunning; }
    void tick() {
        if (state == kRunning) call<vt::update>();
    }
    void run_late() {
        if (skip == 0) call<vt::late_update>();
    }

    void* destroy(s32 flag);  // nothing to release but the memory
    void nothing() {}         // for slots that a class leaves empty
};
static_assert(sizeof(TaskNode) == 16);

// Deletes an object through its virtual table; null is ignored.
inline void delete_node(TaskNode* node) {
    if (node) node->call<TaskNode::vt::destroy>(1);
}

// Owns its nodes. A sequence list runs them one after the other, each until it finishes; a parallel list runs all of
// them every frame. Lists nest: a list is a node.
struct LockedList : TaskNode {
    static constexpr Address kSequenceTable = 0x8029ED6C, kParallelTable = 0x8029ED30;

    u8 aux_flag;           // 1 in the lists of a FrameworkObject
    u8 finish_when_empty;  // a run that leaves the list empty finishes the list
    u8 locked;             // every operation holds the mutex, calls of nodes included
    Ptr<TaskNode> head;
    Ptr<Ptr<TaskNode>> tail_link;  // where the next append stores its node
    OSMutex mutex;

    void construct(u8 finish_when_empty);  // a sequence list
    void construct_parallel(u8 finish_when_empty);
    void* destroy(s32 flag);

    void append(TaskNode* node);
    void append_all(std::initializer_list<TaskNode*> steps);
    void prepend(TaskNode* node);
    void clear();
    bool empty();

    void update_sequence();
    void update_all();
    void late_update_sequence();
    void late_update_all();
};
static_assert(sizeof(LockedList) == 48 && offsetof(LockedList, aux_flag) == 13 && offsetof(LockedList, mutex) == 24);

LockedList* list_append(LockedList* list, TaskNode* node);
LockedList* locked_list_construct_b(LockedList* list, u8 finish_when_empty);
LockedList* make_parallel_list(u8 finish_when_empty);  // on the heap

// The nodes of a list, first to last: for (TaskNode* node : nodes(list)). The step reads next after the body.
struct nodes {
    struct Iterator {
        TaskNode* node;
        TaskNode* operator*() const { return node; }
        void operator++() {
            node = node->next;
            irq_check();
        }
        bool operator!=(const Iterator& end) const { return node != end.node; }
    };

    explicit nodes(const LockedList& list) : head(list.head) {}
    Iterator begin() const { return {head}; }
    Iterator end() const { return {nullptr}; }

    TaskNode* head;
};
