#pragma once

#include "guest/kernel/framework_object.h"

// The caption before each life, shown by show_timed_caption. It also loads the pictures of the player's ship anew.
struct StageWaitObject : FrameworkObject {
    static constexpr Address kTable = 0x80242FA0;

    void construct();
};
static_assert(sizeof(StageWaitObject) == 112);
