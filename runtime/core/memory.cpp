#include "memory.h"

#include "call_stack.h"
#include "log.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

namespace {

struct Region {
    Address start;
    u32 size;
    off_t offset;  // into the pages that back guest memory
};

// 0xC0000000 up shows the same pages as 0x80000000 up.
constexpr Region kRegions[] = {
    {kMem1, kMem1Size, 0},
    {kMem2, kMem2Size, kMem1Size},
    {kMem1 + 0x40000000, kMem1Size, 0},
    {kMem2 + 0x40000000, kMem2Size, kMem1Size},
    {kLockedCache, kLockedCacheSize, kMem1Size + kMem2Size},
};

void on_fault(int signal, siginfo_t* info, void*) {
    static thread_local bool is_known;
    if (std::exchange(is_known, true)) quit(kAbort);  // to tell about this thread's first one was too much
    alarm(10);  // ends the process if the fault keeps the log or the way out from working
    if (signal != SIGSEGV && signal != SIGBUS) log_line("[abort] %s", strsignal(signal));
    else if (is_guest(info->si_addr))
        log_line("[memory] access to unmapped guest address %08X", Address(std::uintptr_t(info->si_addr) - kGuestBase));
    else log_line("[memory] %s at host address %p", strsignal(signal), info->si_addr);

    CallStack stack = call_stack();
    if (stack.slot >= 0) {
        Address table = Address(std::uintptr_t(info->si_addr) - kGuestBase) - u32(stack.slot);
        log_line("[abort] a virtual call read slot %d of the table at %08X", stack.slot, table);
    }
    log_line("[abort] in %s", stack.callers.c_str());
    quit(kAbort);
}

}  // namespace

void memory_reserve() {
    void* base = mmap(reinterpret_cast<void*>(kGuestBase), kGuestSpace, PROT_NONE,
                      MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_FIXED_NOREPLACE, -1, 0);
    int pages = memfd_create("guest", MFD_CLOEXEC);
    bool mapped = base == reinterpret_cast<void*>(kGuestBase) && pages >= 0 &&
                  ftruncate(pages, kMem1Size + kMem2Size + kLockedCacheSize) == 0;
    for (const Region& r : kRegions)
        mapped = mapped && mmap(reinterpret_cast<void*>(kGuestBase + r.start), r.size, PROT_READ | PROT_WRITE,
                                MAP_SHARED | MAP_FIXED, pages, r.offset) != MAP_FAILED;
    if (!mapped) fail(kStartFailure, "[setup] no room for the console's memory: %s", std::strerror(errno));
    close(pages);

    struct sigaction action {};
    action.sa_sigaction = on_fault;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK | SA_NODEFER;  // on_fault itself may lead to a fault
    for (int signal : {SIGSEGV, SIGBUS, SIGABRT, SIGFPE, SIGILL}) sigaction(signal, &action, nullptr);
}

void catch_full_stack() {
    constexpr std::size_t kSize = 1 << 20;
    stack_t known;
    if (sigaltstack(nullptr, &known) != 0 || !(known.ss_flags & SS_DISABLE)) return;  // a sanitizer has its own
    const stack_t stack{new char[kSize], 0, kSize};  // never freed: a thread that calls exit may still have a fault
    sigaltstack(&stack, nullptr);
}

void abort_at_host_pointer(const void* pointer) {
    log_line("[memory] host address %p has no guest address", pointer);
    std::abort();
}

bool memory_contains(Address address, u64 size) {
    return std::any_of(std::begin(kRegions), std::end(kRegions), [&](const Region& r) {
        return address >= r.start && address - r.start <= r.size && size <= r.size - (address - r.start);
    });
}
