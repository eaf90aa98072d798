#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

struct RemoteChannel;

// A question with two choices.
struct TextBlock : FrameworkObject {
    u8 unused[36];

    // Without a controller it makes its own. The answer is 0 or 1, and at first the choice that is marked.
    void construct(RemoteChannel* controls, const GameString* question, const GameString* choice_0,
                   const GameString* choice_1, be_u32* answer, s32 key, TaskNode* started, u32 backdrop, u32 locked) {
        call_address<void, TextBlock*, RemoteChannel*, const GameString*, const GameString*, const GameString*, be_u32*,
                     s32, TaskNode*, u32, u32>(0x8008C960, this, controls, question, choice_0, choice_1, answer, key,
                                               started, backdrop, locked);
    }
};
static_assert(sizeof(TextBlock) == 148);
