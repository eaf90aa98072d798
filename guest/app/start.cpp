#include "guest/app/start.h"

#include "guest/kernel/runtime_library.h"
#include "runtime/core/loops.h"

namespace {

constexpr Table<be_u32> kInitialisers{0x80230320};  // ended by 0, or by the data that follows it
constexpr u32 kMostInitialisers = (0x802304C0 - 0x80230320) / 4;
constexpr Address kLibraryCode = 0x800C4000;  // from here up lie the console's libraries
constexpr Address kMain = 0x80006FF0;

// The console's libraries are ours, and so is their start; only what we have under a guest address is called.
bool replaced(Address initialiser) { return initialiser >= kLibraryCode && !function_at(initialiser); }

}  // namespace

void run_static_initialisers() {
    for (u32 i : times(kMostInitialisers)) {
        Address initialiser = kInitialisers[i];
        if (initialiser == 0) break;
        if (!replaced(initialiser)) call_address<void>(initialiser);
    }
}

void start_game() {
    run_static_initialisers();
    call_address<s32>(kMain);
    destroy_global_objects();
}
