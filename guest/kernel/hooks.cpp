/*
 * Keeps the callbacks that the main loop makes once a pass. A hook is reached through a HookLink
 * of its own on the heap, so the hook may be freed at once while its node stays in the list.
 * Construction links the two, destroy marks the node, and the sweep at the end of run_hooks frees
 * what was marked.
 */
#include "guest/kernel/hooks.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/scheduler.h"

namespace {

void add(FrameHook* hook, LockedList& hooks, u32 at_front, u8 enable) {
    auto* node = static_cast<HookLink*>(game_new(sizeof(HookLink)));
    node->state = kRunning;
    node->hook = hook;
    if (at_front) hooks.prepend(node);
    else hooks.append(node);
    hook->link = node;
    hook->enabled = enable;
}

// Only marks the node, so a loop that stands on it can still read its next.
void* drop(FrameHook* hook, s32 flag) {
    hook->link->finish();
    if (flag > 0) game_delete(hook);
    return hook;
}

}  // namespace

// A hook may go, or take others with it, while the hooks run: what it leaves behind is removed after the run.
void run_hooks(LockedList& hooks) {
    for (TaskNode* node : nodes(hooks)) {
        // Tested before hook is read: the hook of a node that is no longer running may already be
        // freed.
        if (node->state != kRunning) continue;
        FrameHook* hook = static_cast<HookLink*>(node)->hook;
        if (hook->enabled) hook->call<FrameHook::vt::run>();
    }
    // link is the slot that leads to the current node, first head and then a next field, so
    // removing the first node needs no case of its own.
    Ptr<TaskNode>* link = &hooks.head;
    while (TaskNode* node = *link) {
        if (node->state == kRunning) {
            link = &node->next;
        } else {
            *link = node->next;
            game_delete(node);
        }
    }
    // The slot the sweep stopped at holds null, which is where the next append has to write.
    hooks.tail_link = link;
}

GUEST_FUNCTION(800BAAE0, RetraceHook::construct)
void RetraceHook::construct(u32 at_front, u8 enable) {
    vtable = kTable;
    add(this, scheduler->retrace_hooks, at_front, enable);
}

GUEST_FUNCTION(800BAC40, RetraceHook::destroy)
void* RetraceHook::destroy(s32 flag) { return drop(this, flag); }

GUEST_FUNCTION(800BABA0, RetraceHook::enable)
void RetraceHook::enable() { enabled = 1; }

GUEST_FUNCTION(800BABF0, RetraceHook::disable)
void RetraceHook::disable() { enabled = 0; }

GUEST_FUNCTION(800BAD20, PostUpdateHook::construct)
void PostUpdateHook::construct(u32 at_front, u8 enable) {
    vtable = kTable;
    add(this, scheduler->post_update_hooks, at_front, enable);
}

GUEST_FUNCTION(800BADE0, PostUpdateHook::destroy)
void* PostUpdateHook::destroy(s32 flag) { return drop(this, flag); }
