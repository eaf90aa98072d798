#pragma once

#include "guest/player/player_object.h"

// The stage that is being played.
struct PlayStage : FrameworkObject {
    u8 unused[80];
    Ptr<PlayerObject> current_player;  // null while there is none

    PlayerObject* player() { return current_player; }
};
static_assert(offsetof(PlayStage, current_player) == 192);
