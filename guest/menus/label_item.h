#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

struct RemoteChannel;

// A message that stays until the player confirms or cancels it; without a controller it stays until somebody ends it.
struct LabelItem : FrameworkObject {
    static constexpr Address kTable = 0x80245360;

    Ptr<RemoteChannel> controls;

    void construct(const GameString& text, RemoteChannel* controls, s32 key, u32 backdrop);
    void construct_with_input(const GameString* text, s32 with_input, s32 key, u32 backdrop);  // its own controller

    void close_on_input();
};
static_assert(sizeof(LabelItem) == 116);
