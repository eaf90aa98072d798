#pragma once

#include "guest/sound/sound_interface.h"

// Sound requests as steps of a timed sequence: each acts once, on the game's sound interface, and finishes.
// SoundInterface makes them.

struct PlaySoundAction : TaskNode {
    static constexpr Address kTable = 0x8023C6B8;

    be_u32 sound_number;
    be_s32 extra_value;  // stored, never read

    void construct(u32 number, s32 extra);
    void run();
};

struct StopMusicAction : TaskNode {
    static constexpr Address kTable = 0x8023C6E4;

    void construct();
    void run();
};

struct PlayMusicAction : TaskNode {
    static constexpr Address kTable = 0x8023C710;

    be_u32 music_number;

    void construct(u32 number);
    void run();
};

struct FadeMusicAction : TaskNode {
    static constexpr Address kTable = 0x8023C73C;

    be_s32 frames;

    void construct(s32 frames);
    void run();
};
static_assert(sizeof(PlaySoundAction) == 24 && sizeof(StopMusicAction) == 16);
static_assert(sizeof(PlayMusicAction) == 20 && sizeof(FadeMusicAction) == 20);
