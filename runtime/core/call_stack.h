#pragma once

#include "types.h"

#include <string>

// Where the running thread is, for the messages that players send us.
struct CallStack {
    std::string callers;  // the innermost functions outside of this folder: "LockedList::clear() (lists.cpp:73), ..."
    s32 slot = -1;        // of the virtual table that is being read
};
CallStack call_stack();
