#pragma once

#include "guest/player/player_object.h"

// What both shields have in common: two models that go with the player, and shrink with each hit until nothing is left.
struct PlayerShield : SimpleObject {
    Member state_function;
    Ptr<ModelInstance> models[2];
    Ptr<PlayerObject> player;
    Ptr<PlayerSharedState> shared_state;

    void construct(Address table, PlayerObject* player);
    void* destroy(s32 flag);

protected:
    void show_model(u32 i, s32 animation, s32 key);
    bool take_hit();             // -> whether there was one since the last frame
    void scrape(be_s32& pause);  // along the ground: that counts as a hit, too
    void add_hit_boxes(const Rect& box);
    void use_up();  // from now on the player can choose a shield again

    static constexpr u32 kWornPalette = 324;
    static constexpr s32 kRankPoints = 4;
};
static_assert(sizeof(PlayerShield) == 200);
