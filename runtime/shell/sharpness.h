#pragma once

#include "runtime/core/types.h"

// Which multiple of the console's screen the machine can draw in time. It shrinks when too many frames are late, and
// after a calm while a larger one is tried again: the machine may only have been busy with something else.
struct Sharpness {
    s32 most = 100;

    void judge(bool late, s32 wanted);  // each frame; the window wants this multiple

private:
    static constexpr s32 kMinute = 3600;  // frames

    s32 strain = 0;
    s32 calm = 0;            // frames since the last change
    s32 patience = kMinute;  // before a larger multiple is tried
    bool was_raised = false;
};
