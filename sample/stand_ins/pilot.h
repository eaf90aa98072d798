#pragma once

#include "guest/input/input_handlers.h"
#include "guest/stage_play/play_stage.h"

// Presses the player's buttons while nobody else does: it fights, and flies after the next item. Nothing can hurt it.
struct SamplePilot : InputHandler {
    static constexpr Address kTable = 0x803BF1C0;

    Ptr<PlayStage> stage;
    be_u32 frame;
    be_u32 patience;  // frames for which it still leaves the flying to others

    void construct(PlayStage* stage);
    u32 process(u32 buttons);

private:
    u32 fight();
    u32 fly();
};
