#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

// The root of all that the game shows.
struct PlayScene : FrameworkObject {
    u8 unused[36];

    void construct(const GameString* name) {
        call_address<void, PlayScene*, const GameString*>(0x80083C90, this, name);
    }
};
static_assert(sizeof(PlayScene) == 148);
