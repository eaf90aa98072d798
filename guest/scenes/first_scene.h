#pragma once

#include "guest/kernel/framework_object.h"

struct InputRecording;
struct PlayStage;

// Leads from the opening to the title, through the menus into a play, and back.
struct FirstScene : FrameworkObject {
    static constexpr Address kTable = 0x80242828;

    Ptr<PlayStage> stage;  // that is being played
    u8 unused_116[4];
    Ptr<InputRecording> recording;  // of the play, or what it shows
    u8 unused_124[92];

    void construct() { call_address<void, FirstScene*>(0x800701A0, this); }
};
static_assert(sizeof(FirstScene) == 216 && offsetof(FirstScene, recording) == 120);
