/*
 * Runs the main loop with an application, hooks and worker jobs whose behaviour is a function
 * given by the test, and compares the string of events. act looks its object up in the actions
 * map, so the entry must be there before the object first runs. play returns once the application
 * has finished itself after the given number of frames. While the main thread waits between
 * frames, the workers get to their jobs.
 */
#include "guest/kernel/heap.h"
#include "guest/kernel/scheduler.h"
#include "guest/kernel/worker.h"
#include "guest/platform/vi.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <map>
#include <string>

namespace {

constexpr Address kTables = 0x80003100;
std::string events;

// A hook or an application that does what the test says.
std::map<void*, std::function<void()>> actions;
void act(void* self) { actions.at(self)(); }

struct Job : WorkerJob {
    std::function<void()>* body;

    void construct(s32 worker, std::function<void()>* body_) {
        WorkerJob::construct(worker);
        vtable = kTables + 32;
        body = body_;
    }
    void* destroy(s32 flag) {
        // Cancelling comes first, so that the worker is through with the job before its memory
        // goes.
        cancel();
        events += "-";
        return WorkerJob::destroy(flag);
    }
    void run() { (*body)(); }
};

class MainLoop : public testing::Test {
protected:
    void SetUp() override {
        const auto* act = function_named("act");
        auto* table = at<be_u32>(kTables);
        table[2] = function_named("TaskNode::destroy")->address;
        table[3] = act->address;
        table[4] = function_named("TaskNode::nothing")->address;
        // The job's table lies 8 words, or 32 bytes, behind the first, where Job::construct
        // points. Slot 3 is what a list calls on a tick, so ticking a job queues it; slot 5 is
        // what the worker calls.
        auto* job = table + 8;
        job[2] = function_named("Job::destroy")->address;
        job[3] = function_named("WorkerJob::queue")->address;
        job[4] = function_named("TaskNode::nothing")->address;
        job[5] = function_named("Job::run")->address;
        events.clear();
        scheduler_create();
        setenv("VI_HZ", "1000", 1);
        VIInit();
    }

    template<class Hook> Hook* hook(char name, u32 at_front = 0, u8 enable = 1) {
        Hook* made = create<Hook>(at_front, enable);
        made->vtable = kTables;
        actions[made] = [name] { events += name; };
        return made;
    }

    // Runs the main loop for so many frames.
    void play(int frames, std::function<void(int frame)> update) {
        auto* app = static_cast<TaskNode*>(game_new(sizeof(TaskNode)));
        app->construct(kTables);
        int frame = 0;
        actions[app] = [&, app] {
            update(frame);
            if (++frame == frames) app->finish();
        };
        main_loop(scheduler, app);
    }
};

}  // namespace

GUEST_FUNCTION(F1007000, act)
GUEST_FUNCTION(F1007004, Job::destroy)
GUEST_FUNCTION(F1007008, Job::run)

TEST_F(MainLoop, HooksRunInTheirPlaces) {
    auto* off = hook<RetraceHook>('x', 0, 0);
    hook<RetraceHook>('r');
    hook<RetraceHook>('q', 1);
    auto* post = hook<PostUpdateHook>('p');
    play(4, [&](int frame) {
        events += ' ';
        if (frame == 1) scheduler->skip_once = 1;  // counts for the next pass
        if (frame == 2) off->enable(), post->destroy(1);
    });
    // The pass after frame 1 runs the retrace hooks alone, hence the second qr without a space or
    // p. The hook x was created disabled but kept its place between q and r.
    EXPECT_EQ(events, " pqr pqrqr qxr qxr");
}

TEST_F(MainLoop, HooksComeAndGoWhileHooksRun) {
    auto* first = hook<RetraceHook>('a');
    auto* second = hook<RetraceHook>('b');
    hook<RetraceHook>('c');
    actions[first] = [&] {
        events += 'a';
        first->destroy(1);
        second->destroy(1);
        hook<RetraceHook>('d');
    };
    play(2, [](int) { events += ' '; });
    // In the first pass a removes itself and b, its successor, yet c still follows, and d, added
    // meanwhile, has its turn in the same pass.
    EXPECT_EQ(events, " acd cd");
}

TEST_F(MainLoop, WorkersRunTheirJobsInOrderWhileTheMainThreadWaits) {
    auto* jobs = make_parallel_list(0);
    std::function<void()> a = [] { events += 'a'; }, b = [] { events += 'b'; }, c = [] { events += 'c'; };
    play(3, [&](int frame) {
        events += ' ';
        if (frame == 0) {
            for (auto* body : {&a, &b, &c}) jobs->append(create<Job>(1, body));
        }
        jobs->tick();
        if (frame == 0) jobs->tick();  // queues nothing twice
        events += '.';
    });
    // The jobs run after the point, once the main thread waits, and the tick of the next frame
    // deletes the three finished ones.
    EXPECT_EQ(events, " .abc ---. .");
}

TEST_F(MainLoop, ALongJobHoldsUpNobody) {
    bool stop = false;
    int frames = 0;
    std::function<void()> endless = [&] {
        while (!stop) irq_check();
    };
    Job* job = create<Job>(1, &endless);
    job->queue();
    play(50, [&](int) { ++frames; });
    EXPECT_EQ(frames, 50);
    EXPECT_EQ(job->state, kRunning);
    // Without this the destroy below would wait for ever.
    stop = true;
    job->destroy(1);  // waits for the end of the run
}

TEST_F(MainLoop, ACancelledJobNeverRuns) {
    std::function<void()> a = [] { events += 'a'; }, b = [] { events += 'b'; };
    Job* first = create<Job>(2, &a);
    Job* second = create<Job>(2, &b);
    first->queue();
    second->queue();
    first->destroy(1);
    play(2, [](int) {});
    EXPECT_EQ(events, "-b");
    EXPECT_EQ(second->state, kFinished);
}

TEST_F(MainLoop, AWorkerEndsWithoutItsJobs) {
    std::function<void()> a = [] { events += 'a'; };
    Job* job = create<Job>(0, &a);
    WorkerThread* others = worker_threads[0];
    worker_threads[0] = create<WorkerThread>(22);
    job->queue();
    worker_threads[0]->destroy(1);
    worker_threads[0] = nullptr;
    play(2, [](int) {});
    // Later jobs for worker 0 need the earlier thread back.
    worker_threads[0] = others;
    EXPECT_EQ(events, "");
    EXPECT_EQ(job->state, kRunning);
}

// A job that the worker is through with may be deleted before the worker goes on.
TEST_F(MainLoop, JobsByTheHundred) {
    auto* jobs = make_parallel_list(0);
    int runs = 0;
    std::function<void()> body = [&] {
        ++runs;
        // Gives the workers heap traffic of their own, up to 49 blocks of 0 to 48 bytes in a run,
        // beside the jobs that the main thread makes and deletes.
        for (u32 i : times(runs % 50u)) game_delete(game_new(i));
    };
    u32 cancelled = 0;
    play(100, [&](int frame) {
        for (s32 worker = 0; worker < 3; ++worker)
            for (u32 i : times(5u)) {
                auto* job = create<Job>(worker, &body);
                if ((u32(frame) + i) % 7) {
                    jobs->append(job);
                } else {
                    job->queue();
                    irq_check();
                    job->destroy(1);
                    ++cancelled;
                }
            }
        jobs->tick();
    });
    // The main loop is over, so the test itself wakes the workers and waits; each tick then
    // removes the jobs done since.
    while (!jobs->empty()) {
        workers_wake();
        VIWaitForRetrace();
        jobs->tick();
    }
    // 100 frames with 3 workers and 5 jobs each make 1500; a cancelled job that also ran would
    // count twice.
    EXPECT_EQ(u32(runs) + cancelled, 1500u);
}
