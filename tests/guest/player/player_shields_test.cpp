/*
 * Gives the player its two kinds of shield and wears them down by hits and by the ground. guard()
 * chooses a shield and waits until it is in place; the tests then report hits and run a frame,
 * since a hit takes effect only there. Boxes, gauge locks and rank points show whether the shield
 * still stands.
 */
#include "guest/player/body_shield.h"
#include "guest/player/front_shield.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/player.h"

namespace {

class PlayerShields : public PlayerTest {
protected:
    template<class Shield> Shield* guard(GaugeItem item) {
        choose(item);
        run_frames(30);
        // The cast is unchecked, so the result is of use only when the wanted shield is at the
        // head of the list.
        return static_cast<Shield*>(static_cast<TaskNode*>(ship->side_list->head));
    }
    // The boxes of the first shield.
    std::vector<Rect> boxes() {
        std::vector<Rect> found;
        for (u32 i = 0; i < hit_list->count; ++i)
            if (hit_list->records[i].object == ship->side_list->head) found.push_back(hit_list->records[i].box);
        return found;
    }
    // Slots count from 1 and lock bits from 0, so slot 7 is bit 6.
    bool can_choose(u32 slot) { return !(stage->gauge_row->locks >> (slot - 1) & 1); }
};

}  // namespace

TEST_F(PlayerShields, TheBubbleStandsThreeHits) {
    auto* shield = guard<BodyShield>(kBodyShieldItem);
    EXPECT_EQ(stage->rank_points, 4);
    EXPECT_FALSE(can_choose(7));
    // The bubble shrinks by 2 on each side with a hit, and the third one ends it.
    for (s32 half_width : {28, 26, 24}) {
        EXPECT_EQ(ship->shield_active, 1);
        ASSERT_EQ(boxes().size(), 2u);
        EXPECT_EQ(boxes()[1].right - s32(ship->position.x), half_width);
        shield->note_hit_strength(1);
        shield->set_hit(ship, 0, {});  // both in one frame are one hit
        run_frames(1);
    }
    EXPECT_TRUE(ship->side_list->empty());
    EXPECT_EQ(ship->shield_active, 0);
    EXPECT_EQ(stage->rank_points, 0);
    EXPECT_TRUE(can_choose(7));
}

TEST_F(PlayerShields, TheGroundWearsTheBubbleDown) {
    auto* shield = guard<BodyShield>(kBodyShieldItem);
    s32 x = s32(ship->position.x), y = s32(ship->position.y);
    // Marks the map cell under a point 16 to the right of the ship and 10 below it, which the
    // bubble touches.
    stage->map->cells[(y + 10) / 16 * 40 + (x + 16) / 16] = 1;
    std::string hits;
    for (int frame = 0; frame < 8; ++frame) {
        run_frames(1);
        hits += std::to_string(shield->hits_left);
    }
    // The ground takes one hit in four frames: the first leaves 2, the fifth leaves 1 and the
    // ninth ends the bubble.
    EXPECT_EQ(hits, "22221111");
    EXPECT_EQ(stage->player_lost, 0);
    run_frames(1);
    EXPECT_TRUE(ship->side_list->empty());
}

TEST_F(PlayerShields, TheArmourFliesInAndStandsSixteenHits) {
    choose(kFrontShieldItem);
    run_frames(1);
    auto* shield = static_cast<FrontShield*>(static_cast<TaskNode*>(ship->side_list->head));
    EXPECT_LT(shield->models[0]->position.x, 0);
    // A hit during the flight in costs nothing, as the full strength of 16 below shows.
    shield->note_hit_strength(1);
    run_frames(30);
    EXPECT_EQ(shield->strength, 16);
    // Unlike the bubble, this shield does not set the flag.
    EXPECT_EQ(ship->shield_active, 0);
    EXPECT_EQ(shield->models[0]->position.x, ship->position.x + 32);
    EXPECT_EQ(shield->models[0]->position.y, ship->position.y - 16);
    EXPECT_EQ(shield->models[1]->position.y, ship->position.y + 16);
    ASSERT_EQ(boxes().size(), 4u);
    EXPECT_EQ(boxes()[0].top, s32(ship->position.y) - 32);
    EXPECT_EQ(boxes()[3].bottom, s32(ship->position.y) + 32);

    f32 size = 2;
    // Fifteen hits each make it smaller, and only the sixteenth removes it and frees its slot.
    for (s32 hit = 1; hit < 16; ++hit) {
        shield->note_hit_strength(1);
        run_frames(1);
        EXPECT_LT(shield->models[1]->scale.x, size);
        size = shield->models[1]->scale.x;
    }
    EXPECT_FALSE(can_choose(6));
    shield->note_hit_strength(1);
    run_frames(1);
    EXPECT_TRUE(ship->side_list->empty());
    EXPECT_TRUE(can_choose(6));
}

// They share a record with the player, and may be deleted after it.
TEST_F(PlayerShields, OutliveThePlayer) {
    guard<BodyShield>(kBodyShieldItem);
    guard<FrontShield>(kFrontShieldItem);
    PlayerSharedState* shared = ship->shared_state;
    // One holder is the player and two are the shields.
    EXPECT_EQ(shared->holders, 3);
    stage->players->clear();
    // The stage would otherwise keep pointing to the player just removed when the next frame runs.
    stage->current_player = nullptr;
    EXPECT_EQ(stage->rank_points, 0);
    run_frames(1);
}
