#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

// A message that closes with a button, or stays until somebody finishes it.
struct LabelItem : FrameworkObject {
    be_u32 unused;

    void construct(const GameString* text, s32 with_input, s32 key, u32 backdrop) {
        call_address<void, LabelItem*, const GameString*, s32, s32, u32>(0x8008C620, this, text, with_input, key, backdrop);
    }
};
static_assert(sizeof(LabelItem) == 116);
