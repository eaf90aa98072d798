#pragma once

#include "guest/kernel/framework_object.h"

struct RemoteChannel;

// Three pictures, one below the other.
struct PictureScroller : FrameworkObject {
    u8 unused[32];

    void construct(RemoteChannel* controls, u32 first_slot) {
        call_address<void, PictureScroller*, RemoteChannel*, u32>(0x80098640, this, controls, first_slot);
    }
};
static_assert(sizeof(PictureScroller) == 144);
