#pragma once

#include "runtime/core/call.h"

// The rows of glyphs in the wide font's picture, from the built-in list.
inline void text_table_build() { call_address<void>(0x800A9920); }
