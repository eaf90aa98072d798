#include "threads.h"

#include "log.h"

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

struct GuestThread {
    s32 priority;
    u32 number;
    std::function<void()> body;
    Ctx context{};
    Address waits_for = 0;  // the key it sleeps on; 0: ready
    bool finished = false;
    std::condition_variable turn;
};

Ctx cpu;
std::atomic<bool> interrupt_pending;

namespace {

std::mutex baton;  // guards all below; the thread in `running` runs guest code without holding it
GuestThread* running;
std::vector<std::unique_ptr<GuestThread>> threads;

std::mutex interrupt_mutex;
std::condition_variable interrupt_posted;
std::vector<Interrupt> interrupts;
bool in_interrupt;  // the running guest thread's

// The ready thread with the best priority; among equals the current one keeps the baton.
GuestThread* next_thread() {
    GuestThread* best = running && !running->waits_for && !running->finished ? running : nullptr;
    for (auto& thread : threads)
        if (!thread->waits_for && !thread->finished && (!best || thread->priority < best->priority)) best = thread.get();
    return best;
}

void wait_for_turn(GuestThread* self, std::unique_lock<std::mutex>& lock) {
    self->turn.wait(lock, [&] { return running == self; });
    cpu = self->context;
}

void hand_over(GuestThread* to) {
    running->context = cpu;
    running = to;
    to->turn.notify_one();
}

void run_interrupts() {
    std::vector<Interrupt> batch;
    {
        std::lock_guard lock(interrupt_mutex);
        batch.swap(interrupts);
        interrupt_pending = false;
    }
    Ctx saved = cpu;
    cpu.interrupts_enabled = false;
    in_interrupt = true;
    for (Interrupt& interrupt : batch) interrupt();
    in_interrupt = false;
    cpu = saved;
}

// Gives the baton to whoever deserves it. With no thread ready, interrupts run here until one is.
void reschedule() {
    GuestThread* self = running;
    for (;;) {
        std::unique_lock lock(baton);
        if (GuestThread* next = next_thread()) {
            if (next == self) return;
            hand_over(next);
            if (!self->finished) wait_for_turn(self, lock);
            return;
        }
        lock.unlock();
        {
            std::unique_lock idle(interrupt_mutex);
            interrupt_posted.wait(idle, [] { return !interrupts.empty(); });
        }
        run_interrupts();
    }
}

void thread_main(GuestThread* self) {
    {
        std::unique_lock lock(baton);
        wait_for_turn(self, lock);
    }
    self->body();
    self->finished = true;
    reschedule();
}

GuestThread* add_thread(std::function<void()> body, s32 priority, Address stack_top) {
    std::lock_guard lock(baton);
    auto& thread = threads.emplace_back(std::make_unique<GuestThread>());
    thread->priority = priority;
    thread->number = u32(threads.size());
    thread->body = std::move(body);
    thread->context.r[1] = stack_top;
    thread->context.interrupts_enabled = true;
    return thread.get();
}

}  // namespace

void threads_start(std::function<void()> body, s32 priority, Address stack_top) {
    running = add_thread(std::move(body), priority, stack_top);
    cpu = running->context;
    running->body();
}

GuestThread* thread_create(std::function<void()> body, s32 priority, Address stack_top) {
    GuestThread* thread = add_thread(std::move(body), priority, stack_top);
    std::thread(thread_main, thread).detach();
    reschedule();
    return thread;
}

GuestThread* thread_current() { return running; }
u32 thread_number(GuestThread* thread) { return thread->number; }

void thread_sleep(Address key) {
    running->waits_for = key;
    reschedule();
}

void thread_wake(Address key) {
    for (auto& thread : threads)
        if (thread->waits_for == key) thread->waits_for = 0;
    if (cpu.interrupts_enabled) reschedule();
    else interrupt_pending = true;  // whoever turns interrupts on again passes the baton
}

void host_work(const std::function<void()>& work) {
    if (!cpu.interrupts_enabled) return work();  // nobody else can run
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
    std::lock_guard lock(interrupt_mutex);
    interrupts.push_back(std::move(interrupt));
    interrupt_pending = true;
    interrupt_posted.notify_one();
}

bool interrupts_disable() { return std::exchange(cpu.interrupts_enabled, false); }

void interrupts_restore(bool enabled) {
    cpu.interrupts_enabled = enabled;
    irq_check();
}

void irq_check_now() {
    if (!cpu.interrupts_enabled || in_interrupt) return;
    run_interrupts();
    reschedule();
}
