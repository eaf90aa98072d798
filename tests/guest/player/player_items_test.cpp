/*
 * Gives the player items directly or through the gauge and checks the effects on score, lives,
 * weapons, speed and options. collect_item() and miss_item() stand for items met in play, while
 * choose() takes a gauge item. The lock bits of the gauge row show when a slot has nothing more to
 * give.
 */
#include "guest/object_framework/drop_item.h"
#include "tests/support/player.h"

#include <climits>

namespace {

class PlayerItems : public PlayerTest {
protected:
    u32 locks() { return stage->gauge_row->locks; }  // speed, missiles, spread, beam or option, option, shields
};

}  // namespace

TEST_F(PlayerItems, GiveTheirBenefitAndPoints) {
    struct {
        s32 kind;
        u32 times, score, lives;
        // The rows run in order on one ship, so the second continues the gauge of the first: seven
        // steps give 100 points each, and the eighth comes round to slot 1 for 1000. Lives start
        // at 254 and stop at 255. Unknown kinds still count as items.
        s32 result;
    } cases[] = {{DropItem::kGaugeStep, 7, 700, 254, 0},
                 {DropItem::kGaugeStep, 1, 1000, 254, 0},
                 {DropItem::kScreenWeapon, 1, 100, 254, 0},
                 {DropItem::kExtraLife, 2, 0, 255, 0},
                 {DropItem::kChainBonus, 7, 9500, 254, 7},
                 {-1, 1, 0, 254, 0},
                 {4, 1, 0, 254, 0}};
    for (auto& c : cases) {
        stage->score = 0;
        stage->items = 0;
        stage->lives = 254;
        s32 result = 0;
        for (u32 i = 0; i < c.times; ++i) result = ship->collect_item(c.kind);
        EXPECT_EQ(result, c.result) << c.kind;
        EXPECT_EQ(stage->score, c.score) << c.kind;
        EXPECT_EQ(stage->lives, c.lives) << c.kind;
        EXPECT_EQ(u32(stage->items), c.times) << c.kind;
    }
    EXPECT_EQ(stage->gauge_row->selection(), 1u);

    // Missing another kind leaves the chain of seven alone; missing a bonus item starts it again
    // at 1.
    ship->miss_item(DropItem::kExtraLife);
    EXPECT_EQ(ship->collect_item(DropItem::kChainBonus), 8);
    ship->miss_item(DropItem::kChainBonus);
    EXPECT_EQ(ship->collect_item(DropItem::kChainBonus), 1);
}

TEST_F(PlayerItems, ChangeTheWeaponsOfTheOptionsToo) {
    choose(kOptionItem);
    choose(kMissileItem + 1);
    choose(kSpreadItem + 1);
    EXPECT_EQ(ship->option_chain->shot_list->type, ShotKind::kFastDiagonal);
    EXPECT_EQ(ship->option_chain->missile_list->type, MissileKind::kMissile + 1);
    // The second option joins after the weapons were chosen and must take them over.
    choose(kOptionItem);
    EXPECT_EQ(ship->option_chain->follower->shot_list->type, ShotKind::kFastDiagonal);
    choose(kBeamItem + 9);
    EXPECT_EQ(ship->option_chain->follower->shot_list->type, ShotKind::kWideBeam);
}

TEST_F(PlayerItems, TheSpeedComesRoundToTheLowest) {
    std::string levels;
    for (int i = 0; i < 7; ++i) {
        choose(kSpeedItem);
        levels += std::to_string(ship->speed_level) + " ";
    }
    EXPECT_EQ(levels, "1 2 3 4 5 0 1 ");
    EXPECT_EQ(ship->rear_model->animation, 43);
    // Lets the animation come to an end, after which the next one, 49, takes its place.
    ship->rear_model->set_mode(kStopAtEnd);
    run_frames(30);
    EXPECT_EQ(ship->rear_model->animation, 49);
}

// Files can ask for any number of options; the last one that the player can have locks their slot.
TEST_F(PlayerItems, OptionsHaveALimit) {
    struct {
        u32 ship;
        s32 limit;
        u32 options;
    } cases[] = {{0, 2, 4}, {3, 2, 2}, {3, INT_MAX, 16}, {3, -1, 1}};
    for (auto& c : cases) {
        ship->state_restart();
        run_frames(1);
        ship->change_ship(c.ship);
        game_params->option_limit = c.limit;
        EXPECT_EQ(ship->add_all_options(), c.options);
        EXPECT_EQ(ship->add_all_options(), 0u);
        EXPECT_EQ(ship->option_chain->chain_length(), s32(c.options));
        // Bit 4 is the option slot. A single option added this way leaves it open, whereas
        // choosing the same one from the gauge below locks it.
        EXPECT_EQ(locks(), c.options > 1 ? 0x10u : 0);

        ship->state_restart();
        run_frames(1);
        for (u32 i = 0; i < c.options; ++i) {
            EXPECT_EQ(locks(), 0u);
            choose(kOptionItem);
        }
        EXPECT_EQ(locks(), 0x10u);
    }
}
