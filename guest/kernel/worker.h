#pragma once

#include "guest/kernel/hooks.h"

// Background work: three threads that rank below the main thread, each with a queue of jobs. Jobs of one worker run in
// queue order, at the earliest in the retrace wait of the frame that queued them.

// A list runs its update once a frame: the first time that queues the job. When the worker is through with it, the
// list deletes it.
struct WorkerJob : TaskNode {
    static constexpr Address kTable = 0x8029EF10;

    struct vt : TaskNode::vt {
        using run = Slot<20, void()>;  // by the derived class, on the worker's thread
    };

    OSMutex mutex;  // held while the job runs
    be_s32 worker;  // 0 to 2
    u8 queued;
    u8 finished;

    void construct(s32 worker);
    void* destroy(s32 flag);  // derived classes cancel first
    void queue();
    void cancel();  // waits for a run in progress
};
static_assert(sizeof(WorkerJob) == 48 && offsetof(WorkerJob, queued) == 44);

// Has the worker call a member function of an object.
struct MemberCallJob : WorkerJob {
    static constexpr Address kTable = 0x80242750;

    Ptr<void> target;
    Member function;

    void construct(s32 worker, void* target, const Member& function);
    void* destroy(s32 flag);
    void run() { function.call(target); }
};
static_assert(sizeof(MemberCallJob) == 64);

struct WorkerThread : PostUpdateHook {
    struct Link {
        Ptr<Link> previous, next;
    };
    struct Node : Link {
        Ptr<WorkerJob> job;
    };

    be_u32 count;
    Link queue;  // a ring: next is the first job's node, previous the last one's
    Ptr<u8> stack;
    u8 ending, ended;
    u8 unused[8986];
    OSMutex mutex;  // guards the queue

    void construct(s32 priority);
    void* destroy(s32 flag);  // waits for a run in progress; the jobs in the queue stay alive
};
static_assert(sizeof(WorkerThread) == 9040 && offsetof(WorkerThread, queue) == 16 &&
              offsetof(WorkerThread, mutex) == 9016);

constexpr Global<Ptr<WorkerThread>[3]> worker_threads { 0x802E92F8 };

void workers_start();  // once; later calls do nothing
void workers_wake();   // those that have jobs
