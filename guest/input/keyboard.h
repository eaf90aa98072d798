#pragma once

#include "runtime/core/memory.h"

// The console's own keyboard: some of its keys are controller buttons.

constexpr Global<u8> keyboard_ready{0x8039A934};
constexpr Global<be_u32> keyboard_buttons{0x8039A938};  // what is held, as controller buttons
constexpr Global<u8> keyboard_throttle{0x8039A93C};     // held fire buttons come and go

void keyboard_open();
u32 keyboard_read(be_u32& repeat_counter);  // what is held, with throttled buttons only in every sixth frame
