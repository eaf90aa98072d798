#pragma once

#include "guest/kernel/framework_object.h"

struct PlaySetup;

// The game's title and its main menu. It ends when the player has chosen what to play.
struct TitleScreen : FrameworkObject {
    static constexpr Address kTable = 0x802455A0;
    static constexpr s32 kNoRecord = -1;

    u8 unused[104];

    // With a slot of the saved plays it begins at their list.
    void construct(PlaySetup* answer, s32 record_slot) {
        call_address<void, TitleScreen*, PlaySetup*, s32>(0x80092B10, this, answer, record_slot);
    }
};
static_assert(sizeof(TitleScreen) == 216);
