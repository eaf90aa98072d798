#pragma once

#include "guest/kernel/framework_object.h"

// A flash over the whole screen, six frames long.
struct ScreenFlash : FrameworkObject {
    static constexpr Address kTable = 0x8023E400;

    be_u32 frame;
    be_s32 draw_key;

    void construct(s32 draw_key);
    void update();
};
static_assert(sizeof(ScreenFlash) == 120);
