#pragma once

#include "guest/kernel/framework_object.h"

struct RemoteChannel;
struct TextObject;

// Asks for ten seconds whether the player wants to go on. Pressing a button lets a second pass.
struct ContinuePrompt : FrameworkObject {
    static constexpr Address kTable = 0x80242F28;

    Ptr<u8> answer;  // becomes 1 for yes
    Ptr<TextObject> question, seconds;
    Ptr<RemoteChannel> buttons;
    be_u32 frames_left;
    u8 is_new;

    void construct(u8* answer);
    void update();
};
static_assert(sizeof(ContinuePrompt) == 136);
