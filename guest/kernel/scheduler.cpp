/*
 * Sets up the hook lists and drives the game's passes. scheduler_create must run on the thread
 * that is to be main_thread, and before a hook is constructed, because hooks enter their lists
 * through the global scheduler.
 */
#include "guest/kernel/scheduler.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/worker.h"
#include "guest/platform/vi.h"

void Scheduler::construct() {
    skip_once = 0;
    pre_update_hooks.construct_parallel(0);
    post_update_hooks.construct_parallel(0);
    retrace_hooks.construct_parallel(0);
}

GUEST_FUNCTION(800BAEB0, scheduler_create)
Scheduler* scheduler_create() {
    main_thread = OSGetCurrentThread();
    scheduler = create<Scheduler>();
    return scheduler;
}

GUEST_FUNCTION(800BB150, main_loop)
void main_loop(Scheduler* scheduler, TaskNode* app) {
    do {
        // Leaves out one update; the wait and the retrace hooks still take place.
        if (scheduler->skip_once) {
            scheduler->skip_once = 0;
        } else {
            run_hooks(scheduler->pre_update_hooks);
            app->tick();
            app->run_late();
            run_hooks(scheduler->post_update_hooks);
            workers_wake();
        }
        // The retrace hooks run once more after the app is deleted. A paused app ends the loop
        // too, but isn't deleted here.
        if (app->state == kFinished) {
            delete_node(app);
            app = nullptr;
        }
        VIWaitForRetrace();  // here the workers run
        run_hooks(scheduler->retrace_hooks);
    } while (app && app->state == kRunning);
}
