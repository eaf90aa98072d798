#pragma once

#include "memory.h"

#include <span>
#include <string>

// The game's executable, main.dol: its sections are copied to their guest addresses, because the game reads its data,
// tables and texts there. Anything wrong with the file ends the start with a message that names it.
void executable_load(const std::string& path);

// What the game's start calls before its main function, in order.
std::span<const be_u32> static_initialisers();

// What the executable leaves free of the two memories. The first thread's stack is at the top of the first.
struct Arena {
    Address start, end;
};
Arena arena_mem1();
Arena arena_mem2();
constexpr Address kFirstStack = kMem1 + kMem1Size - 16;
