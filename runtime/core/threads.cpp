#include "threads.h"

#include "log.h"

#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

struct GuestThread {
    std::function<void()> body;
    s32 priority;
    u32 number;
    Ctx context{};          // while others run
    Address waits_for = 0;  // the key it sleeps on; 0: ready
    u64 ready_since = 0;
    bool finished = false;
    std::condition_variable turn;
};

Ctx cpu;
std::atomic<bool> interrupt_pending;

namespace {

// What host threads may use until the process is gone is never freed.

// Only the thread that holds the baton touches the threads' records, so the mutex guards nothing but `running`.
std::mutex baton;
GuestThread* running;
auto& threads = *new std::vector<GuestThread*>;
u64 ready_clock;

struct Posted {
    std::mutex mutex;
    std::condition_variable arrival;
    std::vector<Interrupt> interrupts;
};
auto& posted = *new Posted;
bool in_interrupt;

// The ready thread with the best priority; among equals the one that has been ready the longest.
GuestThread* next_thread() {
    GuestThread* best = nullptr;
    for (GuestThread* t : threads) {
        if (t->waits_for || t->finished) continue;
        if (!best || t->priority < best->priority ||
            (t->priority == best->priority && t->ready_since < best->ready_since))
            best = t;
    }
    return best;
}

void wait_for_turn(GuestThread* self) {
    std::unique_lock lock(baton);
    self->turn.wait(lock, [&] { return running == self; });
    cpu = self->context;
}

void hand_over(GuestThread* to) {
    running->context = cpu;
    std::lock_guard lock(baton);
    running = to;
    to->turn.notify_one();
}

void run_interrupts() {
    std::vector<Interrupt> batch;
    {
        std::lock_guard lock(posted.mutex);
        batch.swap(posted.interrupts);
        interrupt_pending = false;
    }
    Ctx saved = cpu;
    in_interrupt = true;
    for (Interrupt& interrupt : batch) interrupt();
    in_interrupt = false;
    cpu = saved;
}

void wait_for_interrupt() {
    std::unique_lock lock(posted.mutex);
    posted.arrival.wait(lock, [] { return !posted.interrupts.empty(); });
}

// Gives the baton to whoever deserves it. With no thread ready, interrupts run here until one is.
void reschedule() {
    GuestThread* self = running;
    GuestThread* next;
    while (!(next = next_thread())) {
        wait_for_interrupt();
        run_interrupts();
    }
    if (next == self) return;
    hand_over(next);
    if (!self->finished) wait_for_turn(self);
}

// Some thread has become ready: a better one goes on at once, or as soon as the interrupts are done.
void preempt() {
    if (in_interrupt) interrupt_pending = true;
    else reschedule();
}

GuestThread* add_thread(std::function<void()> body, s32 priority, Address stack_top) {
    auto* thread = new GuestThread{.body = std::move(body), .priority = priority};
    threads.push_back(thread);
    thread->number = u32(threads.size());
    thread->context.r[1] = stack_top;
    thread->ready_since = ++ready_clock;
    return thread;
}

void thread_main(GuestThread* self) {
    catch_full_stack();
    wait_for_turn(self);
    self->body();
    self->finished = true;
    reschedule();
}

}  // namespace

void threads_start(std::function<void()> body, s32 priority, Address stack_top) {
    running = add_thread(std::move(body), priority, stack_top);
    cpu = running->context;
    catch_full_stack();
    running->body();
}

GuestThread* thread_create(std::function<void()> body, s32 priority, Address stack_top) {
    GuestThread* thread = add_thread(std::move(body), priority, stack_top);
    std::thread(thread_main, thread).detach();
    preempt();
    return thread;
}

GuestThread* thread_current() { return running; }
u32 thread_number(GuestThread* thread) { return thread->number; }

void thread_sleep(Address key) {
    if (in_interrupt) fail(kAbort, "[threads] an interrupt can't wait for %08X", key);
    running->waits_for = key;
    reschedule();
}

void thread_wake(Address key) {
    for (GuestThread* t : threads) {
        if (t->waits_for != key) continue;
        t->waits_for = 0;
        t->ready_since = ++ready_clock;
    }
    preempt();
}

void host_work(const std::function<void()>& work) {
    if (in_interrupt) return work();  // nobody else can run
    OnGuestStack<be_u32> done{0u};
    std::thread worker([&] {
        work();
        interrupt_post([&] {
            *done = 1;
            thread_wake(done.address);
        });
    });
    while (!*done) thread_sleep(done.address);
    worker.join();
}

void interrupt_post(Interrupt interrupt) {
    std::lock_guard lock(posted.mutex);
    posted.interrupts.push_back(std::move(interrupt));
    interrupt_pending = true;
    posted.arrival.notify_one();
}

void irq_check_now() {
    if (in_interrupt) return;
    run_interrupts();
    reschedule();
}
