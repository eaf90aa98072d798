#pragma once

#include "guest/player/player_object.h"

// The stage that is being played.
struct PlayStage : FrameworkObject {
    u8 unused_112[80];
    Ptr<PlayerObject> current_player;  // null while there is none
    u8 unused_196[68];
    be_s32 map_choice;   // which of the maps that its definition names
    be_u32 map_variant;  // chooses it

    PlayerObject* player() { return current_player; }
    void set_map_choice(s32 choice) { map_choice = choice; }
    void reset_restart_point() { call_address<void, PlayStage*>(0x8007AE10, this); }
};
static_assert(offsetof(PlayStage, current_player) == 192 && offsetof(PlayStage, map_variant) == 268);
