#pragma once

#include "runtime/core/call.h"

// All animations of the game's models, from one file.
struct AnimationSet : Object {
    struct vt {
        using destroy = Slot<8, void(s32 flag)>;
    };

    struct Offset {
        be_s32 x, y;
    };

    Ptr<u8> data;
    be_u32 size;

    void construct(const char* path) { call_address<void, AnimationSet*, const char*>(0x800A3610, this, path); }
    void offset_parts(u32 animation, Offset* by) {
        call_address<void, AnimationSet*, u32, Offset*>(0x800A3F40, this, animation, by);
    }
};
static_assert(sizeof(AnimationSet) == 12);

constexpr Global<Ptr<AnimationSet>> animation_set{0x8039A5D4};
