#pragma once

#include "guest/kernel/hooks.h"

// Background work: three threads that rank below the main thread, each with a queue of jobs. Jobs of one worker run in
// queue order, at the earliest in the retrace wait of the frame that queued them.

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
    void* destroy(s32 flag);
    void queue();
    void cancel();  // waits for a run in progress
};
static_assert(sizeof(WorkerJob) == 48);

void workers_start();
