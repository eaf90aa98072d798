#pragma once

#include "guest/kernel/framework_object.h"

// Loads the pictures of the player's ship anew, and waits for a frame.
struct StageWaitObject : FrameworkObject {
    static constexpr Address kTable = 0x80242FA0;

    void construct();
};
static_assert(sizeof(StageWaitObject) == 112);
