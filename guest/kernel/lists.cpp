/*
 * Runs chains of tasks: nodes are ticked in list order, and finished ones are unlinked and
 * destroyed through their tables. Sequence and parallel lists share layout and construction and
 * differ in the table they get. tail_link holds the address of the null slot at the end of the
 * chain, so whatever adds or removes nodes must leave it right. A node belongs to the list once it
 * is added, and clear destroys what is left.
 */
#include "guest/kernel/lists.h"

#include "guest/kernel/heap.h"

namespace {

struct Lock {
    OSMutex* mutex;

    // The choice is made once, so the unlock matches the lock even if locked changes in between.
    explicit Lock(LockedList* list) : mutex(list->locked ? &list->mutex : nullptr) {
        if (mutex) OSLockMutex(mutex);
    }
    ~Lock() {
        if (mutex) OSUnlockMutex(mutex);
    }
};

// Leaves locked at 0; a list that needs its mutex must have the byte set after this.
void construct_list(LockedList* list, Address table, u8 finish_when_empty) {
    list->TaskNode::construct(table);
    OSInitMutex(&list->mutex);
    list->aux_flag = 0;
    list->locked = 0;
    list->head = nullptr;
    list->tail_link = &list->head;
    list->finish_when_empty = finish_when_empty;
}

}  // namespace

GUEST_FUNCTION(F0007000, TaskNode::destroy)
void* TaskNode::destroy(s32 flag) {
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(F0007004, TaskNode::nothing)
GUEST_FUNCTION(F000700C, TaskNode::finish)
GUEST_FUNCTION(F0007010, TaskNode::pause)
GUEST_FUNCTION(F0007014, TaskNode::resume)
GUEST_FUNCTION(8004EC50, TaskNode::tick)

GUEST_FUNCTION(800129D0, LockedList::construct)
void LockedList::construct(u8 finish_when_empty) { construct_list(this, kSequenceTable, finish_when_empty); }

void LockedList::construct_parallel(u8 finish_when_empty) { construct_list(this, kParallelTable, finish_when_empty); }

GUEST_FUNCTION(80074B50, locked_list_construct_b)
LockedList* locked_list_construct_b(LockedList* list, u8 finish_when_empty) {
    list->construct_parallel(finish_when_empty);
    return list;
}

LockedList* make_parallel_list(u8 finish_when_empty) {
    return locked_list_construct_b(static_cast<LockedList*>(game_new(sizeof(LockedList))), finish_when_empty);
}

GUEST_FUNCTION(800B9EC0, LockedList::destroy)
void* LockedList::destroy(s32 flag) {
    // Comes before the memory goes, since the list owns its nodes. With flag -1 the list is
    // emptied but its own memory stays.
    clear();
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800BA030, LockedList::append)
void LockedList::append(TaskNode* node) {
    Lock lock(this);
    *tail_link = node;
    tail_link = &node->next;
    // Constructors leave next unset; without this a walk would run past the new end.
    node->next = nullptr;
}

void LockedList::append_all(std::initializer_list<TaskNode*> steps) {
    for (TaskNode* step : steps) append(step);
}

GUEST_FUNCTION(800129A0, list_append)
LockedList* list_append(LockedList* list, TaskNode* node) {
    list->append(node);
    return list;
}

GUEST_FUNCTION(800B9FA0, LockedList::prepend)
void LockedList::prepend(TaskNode* node) {
    Lock lock(this);
    // In an empty list the new node is also the last one, so the next append must go into its
    // next. Otherwise the end doesn't move.
    if (!head) tail_link = &node->next;
    node->next = head;
    head = node;
}

GUEST_FUNCTION(800BA180, LockedList::clear)
void LockedList::clear() {
    Lock lock(this);
    for (TaskNode *node = head, *next; node; node = next, irq_check()) {
        // Read first, because destroy(1) frees the node.
        next = node->next;
        node->call<vt::destroy>(1);
    }
    head = nullptr;
    tail_link = &head;
}

GUEST_FUNCTION(80014CE0, LockedList::empty)
bool LockedList::empty() {
    Lock lock(this);
    return !head;
}

// The first node keeps the others waiting until it stops running; the next one then starts in the same frame.
// A node that its own update puts in front of it is lost with it; recorded plays count on that.
GUEST_FUNCTION(800BA320, LockedList::update_sequence)
void LockedList::update_sequence() {
    Lock lock(this);
    while (TaskNode* node = head) {
        node->tick();
        // tail_link needs no change here: the last node, whose next it names, is still in the
        // list.
        if (node->state == kRunning) return;
        head = node->next;
        // A node that stopped in another state than kFinished is unlinked but not destroyed.
        if (node->state == kFinished) node->call<vt::destroy>(1);
        irq_check();
    }
    tail_link = &head;
    // Reached only when the list has run dry, or was empty from the start. An outer list sees the
    // state right after this tick and deletes this list in the same pass.
    if (finish_when_empty) finish();
}

// A node's next is read after its update, so what an update appends still runs in this frame.
GUEST_FUNCTION(800BA4F0, LockedList::update_all)
void LockedList::update_all() {
    Lock lock(this);
    // With A finished and B running, head is set to B and link stays at head, so B is ticked next.
    // A paused node is stepped over and kept.
    Ptr<TaskNode>* link = &head;
    while (TaskNode* node = *link) {
        node->tick();
        if (node->state == kFinished) {
            *link = node->next;
            node->call<vt::destroy>(1);
        } else {
            link = &node->next;
        }
        irq_check();
    }
    // The last node may have been destroyed, and tail_link would then name a slot in freed memory.
    tail_link = link;
    if (finish_when_empty && !head) finish();
}

GUEST_FUNCTION(800BA460, LockedList::late_update_sequence)
void LockedList::late_update_sequence() {
    Lock lock(this);
    // Depends on skip, not on state: a paused first node still gets its late update.
    if (head) head->run_late();
}

GUEST_FUNCTION(800BA630, LockedList::late_update_all)
void LockedList::late_update_all() {
    Lock lock(this);
    for (TaskNode* node : nodes(*this)) node->run_late();
}
