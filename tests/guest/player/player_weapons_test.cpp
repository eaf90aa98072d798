/*
 * Fires the weapons of the player and its options and reads the kinds of the objects in their
 * lists. The first test calls fire() and launch_missile() directly on fresh lists, while the next
 * ones go through the buttons, where a press, a held button and a release differ. The last one
 * breaks entries of the handler tables to see how the program ends.
 */
#include "guest/input/controller_buttons.h"
#include "guest/kernel/runtime_library.h"
#include "runtime/core/log.h"
#include "tests/support/player.h"

#include <string>

namespace {

class PlayerWeapons : public PlayerTest {
protected:
    template<class Kind> std::string in_the_air(WeaponList* list) {
        std::string kinds;
        for (SimpleObject* object : list->objects) kinds += std::to_string(cast<Kind>(object)->kind) + " ";
        return kinds;
    }
};

}  // namespace

// Three pulls of the trigger before anything moves.
TEST_F(PlayerWeapons, EachTypeHasItsShotsAndTheirLimit) {
    // One string for each type, with the kinds left after three pulls. Type 0 keeps two shots, so
    // its third pull finds no room; type 3 fires 0, 1 and 4 in turn.
    const char* shots[] = {"0 0 ",    "0 1 ",    "0 1 ",   "0 1 4 ", "0 4 ",   "0 4 ",   "0 6 ",   "0 6 ",
                           "8 6 ",    "8 6 ",    "10 10 ", "10 10 ", "12 12 ", "12 12 ", "14 14 ", "14 14 ",
                           "0 16 0 ", "0 16 0 ", "18 ",    "18 ",    "",       ""};
    for (u32 type = 0; type < std::size(shots); ++type) {
        auto* list = create<ShotList>();
        // Numbers above kTypes become 0xFFFFFFFF, so a type far out of range is tried too and must
        // fire nothing.
        list->set_kind(type <= ShotKind::kTypes ? type : 0xFFFFFFFF);
        for (int pull = 0; pull < 3; ++pull) PlayerObject::fire(stage, list, ship->position, ship);
        EXPECT_EQ(in_the_air<ShotKind>(list), shots[type]) << type;
        list->destroy(1);
    }
    const char* missiles[] = {"", "1 ", "1 ", "1 1 ", "1 1 ", "1 1 ", "1 1 ", "7 ", "7 ", "9 ", "9 ", "", ""};
    for (u32 type = 0; type < std::size(missiles); ++type) {
        auto* list = create<MissileList>();
        list->set_kind(type <= MissileKind::kTypes ? type : 0xFFFFFFFF);
        for (int pull = 0; pull < 3; ++pull) PlayerObject::launch_missile(stage, list, ship->position, ship);
        EXPECT_EQ(in_the_air<MissileKind>(list), missiles[type]) << type;
        list->destroy(1);
    }
}

TEST_F(PlayerWeapons, ShotsThatEndMakeRoomInTheSameFrame) {
    hold(kFireButton);
    hold(kFireButton);
    EXPECT_EQ(in_the_air<ShotKind>(ship->shot_list), "0 ");  // a press each
    // The button has to be let go before it can fire again.
    hold(0);
    hold(kFireButton);
    EXPECT_EQ(in_the_air<ShotKind>(ship->shot_list), "0 0 ");
    hold(0);
    // Both shots are told of a hit, and a single frame must take them out of the list.
    for (SimpleObject* shot : ship->shot_list->objects) shot->set_hit(ship, 0, {});
    run_frames(1);
    EXPECT_EQ(in_the_air<ShotKind>(ship->shot_list), "");

    ship->set_shots(ShotKind::kWideBeam);
    // A beam that is held stays one object and does not add another in each frame.
    hold(kFireButton, 3);
    EXPECT_EQ(in_the_air<ShotKind>(ship->shot_list), "18 ");
}

TEST_F(PlayerWeapons, OptionsFireWithThePlayer) {
    choose(kOptionItem);
    choose(kOptionItem);
    choose(kMissileItem);
    run_frames(1);
    hold(kFireButton | kMissileButton);
    for (TreeObject* option : chain(ship->option_chain)) {
        EXPECT_EQ(in_the_air<ShotKind>(option->shot_list), "0 ");
        EXPECT_EQ(in_the_air<MissileKind>(option->missile_list), "1 ");
    }
}

TEST_F(PlayerWeapons, TheGaugeGivesWhatIsSelectedOnce) {
    hold(kGaugeButton);
    // With nothing selected the button does nothing.
    EXPECT_EQ(ship->speed_level, 0u);
    hold(0);
    stage->gauge_row->select(1);
    // Five frames of holding use the selection once, and it is cleared by that.
    hold(kGaugeButton, 5);
    EXPECT_EQ(ship->speed_level, 1u);
    EXPECT_EQ(stage->gauge_row->selection(), 0u);
}

// As another edition of the game could have it.
TEST_F(PlayerWeapons, AnUnknownHandlerEndsTheProgramWithAMessage) {
    // Gives the ship a missile, so that the launch below has a handler to call.
    ship->set_missiles(MissileKind::kMissile);
    // Both calls are made for each entry, because an entry may belong to the shots or to the
    // missiles. The exit happens in a child process of the death test, so this one goes on and
    // must put the known handler back.
    for (Address entry : {0x8023E7A4, 0x8023E870, 0x8023E7F8}) {
        be_u32& handler = *at<be_u32>(entry);
        u32 known = handler;
        handler = 0x80024F2C;
        EXPECT_EXIT(
            {
                PlayerObject::fire(stage, ship->shot_list, ship->position, ship);
                PlayerObject::launch_missile(stage, ship->missile_list, ship->position, ship);
            },
            testing::ExitedWithCode(kNoFunction), "no function at 80024F2C")
            << std::hex << entry;
        handler = known;
    }
}
