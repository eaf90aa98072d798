#pragma once

#include "guest/player/player_shield.h"

// Two pieces of armour that fly in from the left and stay in front of the player, one above and one below its line of
// flight. Each of the sixteen hits that they stand makes them smaller.
struct FrontShield : PlayerShield {
    static constexpr Address kTable = 0x8023E958;

    struct Curve {
        Vec2 start, bend;
    };
    Curve curves[2];
    be_f32 way_flown;  // 0 to 1
    be_s32 strength;
    be_s32 ground_pause;

    void construct(PlayerObject* player);

    void update();
    void state_enter();
    void state_fly_in();
    void state_guard();

private:
    f32 size();      // of both pieces, by the hits that are left
    s32 radius();    // of a piece
    s32 distance();  // from the player's middle
    bool touches_ground();
    bool wear_down();  // false when nothing is left
};
static_assert(sizeof(FrontShield) == 244 && offsetof(FrontShield, way_flown) == 232);
