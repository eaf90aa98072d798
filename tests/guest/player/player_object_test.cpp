/*
 * Puts the player's ship into set positions and states and checks how it moves, is lost, is
 * spared, leaves and starts again. hold() runs frames with given buttons, after which the tests
 * read the position, the body's picture and the boxes in the hit list. Much of the setting is
 * written straight into the stage, the map and the game parameters, so tests that loop have to put
 * it back themselves.
 */
#include "guest/display/model_instance_b.h"
#include "guest/input/controller_buttons.h"
#include "guest/player/body_shield.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/player.h"

#include <string>

namespace {

class Player : public PlayerTest {
protected:
    // The roles of this frame's boxes.
    std::string boxes() {
        std::string roles;
        // The number of a role picks its letter, and the string keeps the order of the list.
        for (u32 i = 0; i < hit_list->count; ++i) roles += "atpc"[hit_list->records[i].role];
        return roles;
    }
};

}  // namespace

TEST_F(Player, FliesAndLeansAsItsButtonsSay) {
    // A slanting course covers the same 2 per frame as a straight one, split into about 1.41 each
    // way.
    constexpr f32 kSlant = 0.70710678f * 2;
    struct {
        u32 buttons;
        f32 x, y;
        s32 picture;  // after it has leaned as far as it can
        // clang-format off
    } cases[] = {
        {kRightButton, 2, 0, 0},          {kRightButton | kDownButton, kSlant, kSlant, 6},
        {kDownButton, 0, 2, 6},           {kLeftButton | kDownButton, -kSlant, kSlant, 6},
        {kLeftButton, -2, 0, 0},          {kLeftButton | kUpButton, -kSlant, -kSlant, 12},
        {kUpButton, 0, -2, 12},           {kRightButton | kUpButton, kSlant, -kSlant, 12},
        {kLeftButton | kRightButton, 0, 0, 0}, {0, 0, 0, 0},
    };
    // clang-format on
    for (auto& c : cases) {
        ship->position = {300, 240};
        hold(c.buttons);
        EXPECT_EQ(ship->position.x, 300 + c.x);
        EXPECT_EQ(ship->position.y, 240 + c.y);
        EXPECT_EQ(ship->body->position.x, ship->position.x);
        // One frame is enough for the movement, but the leaning needs more to reach its last
        // picture.
        hold(c.buttons, 30);
        EXPECT_EQ(ship->body->command.source.x, ship_cells[u32(c.picture)].x) << c.buttons;
        EXPECT_EQ(ship->body->command.source.y, ship_cells[u32(c.picture)].y) << c.buttons;
    }
    ship->position = {300, 240};
    ship->speed_level = 5;
    hold(kRightButton);
    // The lowest speed moves 2 per frame and level 5 moves 7.
    EXPECT_EQ(ship->position.x, 307);
}

TEST_F(Player, StaysInView) {
    stage->view_top = 0, stage->view_bottom = 480;
    struct {
        u32 stage;
        f32 top, bottom;
    } cases[] = {{1, 48, 440}, {2, 24, 456}};
    // Sideways the limits are the same for both stages, but above and below they depend on the
    // stage number.
    for (auto& c : cases) {
        stage->stage = c.stage;
        ship->position = {-50, -50};
        hold(0);
        EXPECT_EQ(ship->position.x, 32);
        EXPECT_EQ(ship->position.y, c.top);
        ship->position = {700, 500};
        hold(0);
        EXPECT_EQ(ship->position.x, 608);
        EXPECT_EQ(ship->position.y, c.bottom);
    }
    stage->view_bottom = 0;  // the map wraps
    ship->position = {300, 500};
    hold(0);
    EXPECT_EQ(ship->position.y, 500);
}

TEST_F(Player, IsLostByAHitAndByTheGround) {
    // -1 stands for a hit; the others are columns of the map. Column 17 ends at 287 and column 19
    // begins at 304, so the ship's reach from 286 to 306 just touches both.
    for (s32 cell : {-1, 17, 18, 19}) {
        ship->position = {296, 240};  // reaches from 286 to 306
        ship->state_restart();
        hold(0);
        EXPECT_EQ(boxes(), "ct");
        choose(kBodyShieldItem);
        // The shield stays in the list but no longer counts as active, so the ship is lost and the
        // list must be emptied with it.
        ship->shield_active = 0;
        if (cell < 0) ship->note_hit_strength(1);
        else stage->map->cells[15 * 40 + cell] = 1;
        hold(kRightButton);
        EXPECT_EQ(stage->player_lost, 1) << cell;
        EXPECT_EQ(boxes(), "");
        EXPECT_TRUE(ship->body->is_hidden());
        EXPECT_TRUE(ship->side_list->empty());
        hold(kRightButton);
        // A lost ship ignores its buttons.
        EXPECT_EQ(ship->position.x, 296);
        stage->player_lost = 0;
        if (cell >= 0) stage->map->cells[15 * 40 + cell] = 0;
        hit_list->clear();
    }
}

TEST_F(Player, CanBeSpared) {
    game_params->survive_hits = 1;
    ship->note_hit_strength(1);
    std::string seen;
    for (int frame = 0; frame < 62; ++frame) {
        hold(0);
        // A dot is a hidden ship and an o a visible one, both with only the box c. Without its t
        // box the ship cannot be hit while it blinks, which lasts 60 frames; a star means the
        // other boxes are back.
        seen += boxes() == "c" ? (ship->body->is_hidden() ? '.' : 'o') : '*';
    }
    std::string blinking;
    for (int i = 0; i < 30; ++i) blinking += ".o";
    EXPECT_EQ(seen, blinking + "**");
}

TEST_F(Player, LeavesThroughTheExit) {
    stage->set_target_point({300, 240});
    // 31 to the right and 24 below the point still counts as reaching it.
    ship->position = {331, 264};
    hold(0);
    EXPECT_EQ(stage->end_requested, 1);
    EXPECT_EQ(ship->body->get_key(), 5);
    // Once the end has begun, the buttons no longer move the ship.
    stage->has_target_point = 0, stage->end_begun = 1;
    hold(kRightButton, 10);
    EXPECT_EQ(ship->position.x, 331);

    stage->end_begun = 0;
    hold(0);
    EXPECT_EQ(ship->body->get_key(), 21);
    hold(kRightButton);
    EXPECT_EQ(ship->position.x, 333);
}

TEST_F(Player, BeginsALifeWithNothingButItsSelection) {
    for (u32 slot : {0u, 4u}) {
        for (u32 item : {kSpeedItem, kMissileItem, kSpreadItem, kOptionItem, kBodyShieldItem}) choose(item);
        stage->gauge_row->select(slot);
        ship->state_restart();
        hold(0);
        // The sum is 0 only if each part is.
        EXPECT_EQ(ship->shot_type() + ship->missile_type() + ship->speed_level + ship->shield_active, 0u);
        EXPECT_FALSE(ship->option_chain);
        EXPECT_EQ(stage->rank_points, 0);
        // Having had a slot selected is worth the first slot in the new life, whichever it was.
        EXPECT_EQ(stage->gauge_row->selection(), slot ? 1u : 0u);
        EXPECT_EQ(stage->gauge_row->items[1], kMissileItem);
        EXPECT_EQ(stage->gauge_row->locks, 0u);
    }
}

TEST_F(Player, FliesTheFirstShipWhenFilesNameOneThatThereIsNot) {
    for (s32 kind : {5, -1}) {
        game_params->ship_kind = kind;
        EXPECT_EQ(create<PlayerObject>(0, stage, 0u)->ship_kind, 0u);
    }
    ship->change_ship(4);
    hold(0);
    EXPECT_EQ(ship->body->command.source.y, 312);
}
