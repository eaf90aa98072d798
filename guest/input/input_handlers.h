#pragma once

#include "guest/input/controller_input.h"

struct InputRecording;
struct PlayStage;

// The steps from the controllers' buttons to the player's. Each takes the word of the one before it.
struct InputHandler : Object {
    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
        using process = Slot<12, u32(u32 buttons)>;
    };

    void* destroy(s32 flag);
};

// Begins with what a controller holds.
struct InputHandlerA : InputHandler {
    static constexpr Address kTable = 0x80246720;

    Ptr<RemoteChannel> source;

    void construct(RemoteChannel* source);
    u32 process(u32 buttons);
};
static_assert(sizeof(InputHandlerA) == 8);

// Lets the buttons that the player has chosen for automatic fire come and go while they are held.
struct InputHandlerTable : InputHandler {
    static constexpr Address kTable = 0x80246680;

    Ptr<ControllerInput> input;
    Ptr<PlayStage> stage;
    be_u32 counters[32];  // for each button, where in its rhythm it is
    be_u32 unused[32];

    void construct(ControllerInput* input, PlayStage* stage);
    u32 process(u32 buttons);
    u32 repeat_row(u32 buttons, u32 row);
};
static_assert(sizeof(InputHandlerTable) == 268);

// Adds the player's actions, by the buttons assigned to them.
struct InputHandlerB : InputHandler {
    static constexpr Address kTable = 0x802466F0;

    Ptr<ControllerInput> input;

    void construct(ControllerInput* input);
    u32 process(u32 buttons);
};
static_assert(sizeof(InputHandlerB) == 8);

// Exchanges left and right when the game is mirrored.
struct InputHandlerE : InputHandler {
    static constexpr Address kTable = 0x802466B8;

    void construct();
    u32 process(u32 buttons);
};

// Records the play.
struct InputHandlerC : InputHandler {
    static constexpr Address kTable = 0x80246648;

    Ptr<InputRecording> recording;

    void construct(InputRecording* recording);
    u32 process(u32 buttons);
};
static_assert(sizeof(InputHandlerC) == 8);

// Begins with what was recorded.
struct InputHandlerD : InputHandler {
    static constexpr Address kTable = 0x80246610;

    Ptr<InputRecording> recording;

    void construct(InputRecording* recording);
    u32 process(u32 buttons);
};
static_assert(sizeof(InputHandlerD) == 8);
