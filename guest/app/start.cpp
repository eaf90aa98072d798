#include "guest/app/start.h"

#include "guest/kernel/runtime_library.h"
#include "guest/platform/clib.h"
#include "runtime/core/log.h"
#include "runtime/core/loops.h"

namespace {

constexpr Table<be_u32> kInitialisers{0x80230320};  // ended by 0, or by the data that follows it
constexpr u32 kMostInitialisers = (0x802304C0 - 0x80230320) / 4;
constexpr Address kMain = 0x80006FF0;

}  // namespace

// Those of the console's libraries have no function, because the libraries are ours.
void run_static_initialisers() {
    std::string passed_over;
    for (u32 i : times(kMostInitialisers)) {
        Address initialiser = kInitialisers[i];
        if (initialiser == 0) break;
        if (function_at(initialiser)) call_address<void>(initialiser);
        else passed_over += format_text(" %08X", {initialiser});
    }
    if (!passed_over.empty())
        log_line("[setup] passed over initialisers that have no function here:%s", passed_over.c_str());
}

void start_game() {
    run_static_initialisers();
    call_address<s32>(kMain);
    destroy_global_objects();
}
