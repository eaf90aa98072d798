/*
 * Runs jobs on worker threads. WorkerJob::queue appends a node to its worker's ring, workers_wake
 * rouses the threads that have jobs, and take_job hands the first one to work, which runs it and
 * marks it finished. The thread's mutex guards the ring and the job's mutex spans the run; cancel
 * uses both in turn, so afterwards the job is neither queued nor running.
 */
#include "guest/kernel/worker.h"

#include "guest/kernel/heap.h"

namespace {

constexpr Global<u8> workers_started{0x8039A9C8};
constexpr s32 kBestPriority = 22;  // the main thread's is better
constexpr u32 kStackSize = 64 << 10;

void remove(WorkerThread* thread, WorkerThread::Link* link) {
    link->previous->next = link->next;
    link->next->previous = link->previous;
    --thread->count;
    game_delete(link);
}

// Waits for a job. The job's mutex is taken before the queue is let go, so a cancel finds the job in one of the two.
WorkerJob* take_job(WorkerThread* thread) {
    for (;;) {
        while (thread->count == 0 && !thread->ending) thread_sleep(address_of(thread));
        // Ending comes before jobs: what is still in the queue isn't run.
        if (thread->ending) return nullptr;
        OSLockMutex(&thread->mutex);
        WorkerJob* job = nullptr;
        // Looks again under the mutex, since a cancel may have emptied the queue after the wait.
        if (thread->count != 0) {
            auto* node = static_cast<WorkerThread::Node*>(static_cast<WorkerThread::Link*>(thread->queue.next));
            job = node->job;
            remove(thread, node);
            OSLockMutex(&job->mutex);
        }
        OSUnlockMutex(&thread->mutex);
        if (job) return job;
    }
}

void work(WorkerThread* thread) {
    while (WorkerJob* job = take_job(thread)) {
        job->call<WorkerJob::vt::run>();
        job->finished = 1;
        job->finish();
        OSUnlockMutex(&job->mutex);  // from here on its list may delete it
    }
    thread->ended = 1;
    thread_wake(address_of(thread));
}

}  // namespace

void WorkerThread::construct(s32 priority) {
    PostUpdateHook::construct(0, 0);  // the main loop wakes the workers itself
    count = 0;
    queue.previous = queue.next = &queue;
    ending = ended = 0;
    OSInitMutex(&mutex);
    stack = static_cast<u8*>(game_new_array(kStackSize));
    // The thread comes last because it reads the queue and the flags from its start. It gets the
    // upper end of the stack, which grows downwards.
    thread_create([this] { work(this); }, priority, address_of(stack) + kStackSize);
}

GUEST_FUNCTION(800BBC30, WorkerThread::destroy)
void* WorkerThread::destroy(s32 flag) {
    while (queue.next != &queue) remove(this, queue.next);
    // The worker may be asleep over an empty queue, so it is woken to see the flag. It sets ended
    // after its current job, and the stack it runs on must last until then.
    ending = 1;
    thread_wake(address_of(this));
    while (!ended) thread_sleep(address_of(this));
    game_delete_array(stack);
    PostUpdateHook::destroy(0);
    if (flag > 0) game_delete(this);
    return this;
}

GUEST_FUNCTION(800BB580, workers_start)
void workers_start() {
    if (workers_started) return;
    workers_started = 1;
    // The workers get the priorities 22, 23 and 24, so worker 0 goes before the others.
    for (u32 i : times(3u)) worker_threads[i] = create<WorkerThread>(kBestPriority + s32(i));
}

void workers_wake() {
    for (WorkerThread* thread : worker_threads.get())
        if (thread && thread->count != 0) thread_wake(address_of(thread));
}

GUEST_FUNCTION(800BB770, WorkerJob::construct)
void WorkerJob::construct(s32 worker_) {
    workers_start();
    TaskNode::construct(kTable);
    OSInitMutex(&mutex);
    worker = worker_;
    queued = finished = 0;
}

GUEST_FUNCTION(800BB9A0, WorkerJob::destroy)
void* WorkerJob::destroy(s32 flag) {
    vtable = kTable;
    // A node in the queue would still point to the deleted job. A cancel beforehand sets finished
    // and so passes this check.
    if (queued && !finished) OSPanic("worker", __LINE__, "a job is deleted that its worker still needs");
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800BBB10, WorkerJob::queue)
void WorkerJob::queue() {
    // Nothing here clears queued again, so a job enters the queue once in its life.
    if (queued) return;
    WorkerThread* thread = worker_threads[worker];
    OSLockMutex(&thread->mutex);
    auto* node = static_cast<WorkerThread::Node*>(game_new(sizeof(WorkerThread::Node)));
    node->job = this;
    // Goes in between the last node and the ring's head. In an empty ring the head is its own
    // previous, so that case needs no branch.
    node->previous = thread->queue.previous;
    node->next = &thread->queue;
    node->previous->next = node;
    thread->queue.previous = node;
    ++thread->count;
    OSUnlockMutex(&thread->mutex);
    queued = 1;
}

GUEST_FUNCTION(800BBA30, WorkerJob::cancel)
void WorkerJob::cancel() {
    WorkerThread* thread = worker_threads[worker];
    OSLockMutex(&thread->mutex);
    for (WorkerThread::Link* link = thread->queue.next; link != &thread->queue; link = link->next) {
        if (static_cast<WorkerThread::Node*>(link)->job != this) continue;
        remove(thread, link);
        // A job has one node at most, and remove has just freed the link that the loop would
        // follow.
        break;
    }
    OSUnlockMutex(&thread->mutex);
    // The worker holds this mutex throughout a run, so the lock waits for it to end.
    OSLockMutex(&mutex);
    finished = 1;
    OSUnlockMutex(&mutex);
}

void MemberCallJob::construct(s32 worker_, void* target_, const Member& function_) {
    WorkerJob::construct(worker_);
    vtable = kTable;
    target = target_;
    function = function_;
}

GUEST_FUNCTION(800736C0, MemberCallJob::destroy)
void* MemberCallJob::destroy(s32 flag) {
    // Must come before the base's destroy, which panics on a queued, unfinished job. It also keeps
    // target and function in place while a run uses them.
    cancel();
    return WorkerJob::destroy(flag);
}

GUEST_FUNCTION(80073730, MemberCallJob::run)
