/*
 * Gives each object two lists and a frame order: the step runs only when no action was waiting at
 * the start, then both lists tick. Actions that the step queues are therefore ticked in the same
 * frame.
 */
#include "guest/kernel/framework_object.h"

GUEST_FUNCTION(800BA6C0, FrameworkObject::construct)
void FrameworkObject::construct() {
    TaskNode::construct(kTable);
    actions.construct(0);
    children.construct_parallel(0);
    actions.aux_flag = children.aux_flag = 1;
}

GUEST_FUNCTION(F0007008, FrameworkObject::destroy)
void* FrameworkObject::destroy(s32 flag) {
    children.destroy(0);
    actions.destroy(0);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800BA7A0, FrameworkObject::run_frame)
void FrameworkObject::run_frame() {
    if (actions.empty()) call<vt::step>();
    actions.tick();
    children.tick();
}

GUEST_FUNCTION(800BA870, FrameworkObject::late_update)
void FrameworkObject::late_update() {
    // Children come first here, the reverse of run_frame.
    children.run_late();
    actions.run_late();
}

static LockedList* object_child_list(FrameworkObject* object) { return &object->actions; }
GUEST_FUNCTION(80014AB0, object_child_list)
