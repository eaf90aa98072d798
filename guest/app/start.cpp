#include "guest/app/start.h"

#include "guest/kernel/runtime_library.h"
#include "guest/platform/clib.h"
#include "runtime/core/executable.h"
#include "runtime/core/log.h"
#include "runtime/core/loops.h"

namespace {

constexpr Address kMain = 0x80006FF0;

}  // namespace

// Those of the console's libraries have no function, because the libraries are ours.
void run_static_initialisers() {
    std::string passed_over;
    auto initialisers = static_initialisers();
    for (Address initialiser : each(initialisers.data(), u32(initialisers.size()))) {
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
