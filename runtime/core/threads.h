#pragma once

#include "call.h"

#include <atomic>
#include <functional>

// Guest threads are host threads that pass one baton: exactly one runs guest code at a time, the ready one with the
// best priority. Host threads of the runtime never touch guest state; they post interrupts, which the running guest
// thread executes at its next poll.

struct GuestThread;

// Starts a thread that runs body. A lower priority number goes first. The stack is for guest locals.
GuestThread* thread_create(std::function<void()> body, s32 priority, Address stack_top);
GuestThread* thread_current();
u32 thread_number(GuestThread* thread);  // 1 and up; fits into guest records

// Waits until some other thread, or an interrupt, wakes the same key (a guest address that stands for the event).
void thread_sleep(Address key);
void thread_wake(Address key);

// The calling host thread becomes the first guest thread and runs body.
void threads_start(std::function<void()> body, s32 priority, Address stack_top);

// Does work that keeps the host busy, such as flushing a file to the disk, while other guest threads go on. The work
// itself touches no guest memory that they use.
void host_work(const std::function<void()>& work);

using Interrupt = std::function<void()>;
void interrupt_post(Interrupt interrupt);  // from any host thread

extern std::atomic<bool> interrupt_pending;
void irq_check_now();

// The poll. Loops over the ranges of loops.h contain it; a loop that waits calls it itself.
inline void irq_check() {
    if (interrupt_pending.load(std::memory_order_relaxed)) [[unlikely]]
        irq_check_now();
}

// A guest local whose address is handed on lives on the guest stack: OnGuestStack<Vec2> place{x, y};
template<class T> struct OnGuestStack {
    static constexpr u32 kSize = (sizeof(T) + 15) & ~15u;

    template<class... A> OnGuestStack(A&&... arguments) {
        cpu.r[1] -= kSize;
        ::new (get()) T{std::forward<A>(arguments)...};
    }
    ~OnGuestStack() {
        get()->~T();
        cpu.r[1] += kSize;
    }
    OnGuestStack(const OnGuestStack&) = delete;

    T* get() const { return reinterpret_cast<T*>(kGuestBase + address); }
    operator T*() const { return get(); }
    operator T&() const { return *get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

    Address address = cpu.r[1] - kSize;
};
