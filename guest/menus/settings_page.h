#pragma once

#include "guest/kernel/framework_object.h"

struct RemoteChannel;
struct TitleScreen;

// The game's settings.
struct SettingsPage : FrameworkObject {
    u8 unused[4376];

    void construct(RemoteChannel* controls, TitleScreen* owner) {
        call_address<void, SettingsPage*, RemoteChannel*, TitleScreen*>(0x80094790, this, controls, owner);
    }
};
static_assert(sizeof(SettingsPage) == 4488);
