/*
 * Button words are put into a ControllerInput's channel and go through a router's chain of
 * handlers, which adds the assigned actions, exchanges left and right or paces the fire. The
 * router's own channel holds the result. update() does one such round: it sets the input, ticks
 * the router and returns the result. The last test records the outcome with one more handler and
 * plays it back through a second router. Save data and game parameters are global, so the fixture
 * resets what the tests change.
 */
#include "guest/input/input_router.h"
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/kernel/heap.h"
#include "guest/saves/save_data.h"
#include "guest/stage_play/play_stage.h"
#include "tests/support/fresh_input.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// A stage's chain of handlers, on a controller input whose buttons the tests set.
class Router : public testing::Test {
protected:
    void SetUp() override {
        start_input_anew();
        save_data->construct();
        game_params->mirrored = 0;
        input = create<ControllerInput>();
        input->device_kinds[0] = kRemoteOnly;
        // Bare memory without a constructor run on it. It is therefore freed with game_delete, and
        // a test fills in the field it needs.
        stage = static_cast<PlayStage*>(game_new(512));
        router = create<InputRouter>();
        player = router->call<InputRouter::vt::channel>(0);
    }
    void TearDown() override {
        router->destroy(1);
        input->destroy(1);
        game_delete(stage);
        game_params->mirrored = 0;
    }
    void play_live() {
        router->add_handler(4, create<InputHandlerE>());
        router->add_handler(3, create<InputHandlerB>(input));
        router->add_handler(2, create<InputHandlerTable>(input, stage));
        router->add_handler(1, create<InputHandlerA>(input->channel(0)));
    }
    u32 update(u32 buttons) {
        input->channel(0)->held = buttons;
        router->tick();
        return player->held;
    }

    ControllerInput* input;
    PlayStage* stage;
    InputRouter* router;
    RemoteChannel* player;
};

}  // namespace

TEST_F(Router, AssignedButtonsBecomeActions) {
    EXPECT_EQ(update(k1Button), 0u);  // nobody handles it yet
    play_live();
    EXPECT_EQ(update(k1Button | kUpButton), k1Button | kUpButton | kFireButton | kMissileButton);
    EXPECT_EQ(update(k2Button), k2Button | kGaugeButton);
    EXPECT_EQ(player->pressed(), k2Button | kGaugeButton);
    EXPECT_EQ(update(kPadAButton), kPadAButton);  // of a pad that isn't there
    input->pads_present[0] = 1;
    EXPECT_EQ(update(kPadAButton), kPadAButton | kGaugeButton);
    // With another grip the assignments of that grip hold: button 1 no longer fires, and the
    // Classic Controller's A fills the gauge.
    input->device_kinds[0] = kRemoteAndClassic;
    EXPECT_EQ(update(k1Button | kClassicAButton), k1Button | kClassicAButton | kGaugeButton);

    router->disabled = 1;
    // A disabled router leaves its channel as it was, so the buttons of the last update stay held
    // although nothing is pressed any more.
    update(0);
    EXPECT_EQ(player->held, k1Button | kClassicAButton | kGaugeButton);
}

TEST_F(Router, AMirroredGameExchangesLeftAndRight) {
    play_live();
    game_params->mirrored = 1;
    EXPECT_EQ(update(kLeftButton | kUpButton), kRightButton | kUpButton);
    EXPECT_EQ(update(kRightButton), kLeftButton);
    // Both at once are exchanged too, which gives the same word again.
    EXPECT_EQ(update(kLeftButton | kRightButton), kLeftButton | kRightButton);
}

TEST_F(Router, AutomaticFireComesAndGoesUnlessTheWeaponNeedsItHeld) {
    play_live();
    // This slot of the assignments makes A the button for automatic fire.
    save_data->buttons[0][3] = kAButton;
    auto fired = [this](int frames) {
        std::vector<int> fired;
        for (int i = 1; i <= frames; ++i)
            if (update(kAButton) & kFireButton) fired.push_back(i);
        return fired;
    };
    // Held down, it fires in one frame of six, at 1 and 7. Letting go for a single frame starts
    // the count anew, so the next press fires at once.
    EXPECT_EQ(fired(8), (std::vector{1, 7}));
    update(0);
    EXPECT_EQ(fired(1), (std::vector{1}));

    auto* ship = static_cast<PlayerObject*>(game_new(512));
    ship->shot_list = static_cast<ShotList*>(game_new(32));
    ship->shot_list->type = ShotKind::kBeam;
    stage->current_player = ship;
    // The beam has to be held, so fire is on in all four frames. The count stands still meanwhile:
    // the press above was frame 1, and the four frames with the next weapon are 2 to 5, before the
    // shot at 7.
    EXPECT_EQ(fired(4), (std::vector{1, 2, 3, 4}));
    ship->shot_list->type = ShotKind::kGrowingStrip;
    EXPECT_EQ(fired(4), std::vector<int>{});  // goes on where it was
    game_delete(ship->shot_list);
    game_delete(ship);
}

TEST_F(Router, ARecordedPlayIsShownAsItWas) {
    auto* recording = create<InputRecording>(1, 100);
    play_live();
    router->add_handler(5, create<InputHandlerC>(recording));
    std::vector<u32> played, shown;
    // The mask keeps the low seven bits. The replay's word is compared whole, so it must not
    // contain anything beyond them.
    for (u32 buttons : {0u, k1Button | kUpButton, k2Button | kLeftButton, kRightButton | kStartButton, 0u})
        played.push_back(update(buttons) & 0x7F);

    // The recording stands at its end after the play and has to go back before the second router
    // reads it.
    recording->rewind(2);
    auto* replay = create<InputRouter>();
    replay->add_handler(0, create<InputHandlerD>(recording));
    for (u32 i = 0; i < played.size(); ++i) {
        replay->tick();
        shown.push_back(replay->own_channel.held);
    }
    EXPECT_EQ(shown, played);
    replay->destroy(1);
    recording->destroy(1);
}
