#pragma once

// Some functions are reached through the executable's tables alone, and only these know their addresses. This enters
// the functions at the addresses found there. After the executable is loaded, before any guest code runs.
void register_table_functions();
