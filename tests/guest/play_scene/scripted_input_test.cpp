/*
 * Checks on which retraces the scripted input holds its buttons, both from a script and for
 * firing. start() hands a script over in guest memory, and held() runs the retrace hooks, which
 * move the input on, and notes the retraces that hold the button. Successive calls of held()
 * continue where the last one stopped, though each counts from 1 again.
 */
#include "guest/play_scene/scripted_input.h"

#include "guest/input/controller_buttons.h"
#include "guest/player/player_object.h"
#include "tests/support/fresh_input.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

class ScriptedInputs : public testing::Test {
protected:
    void SetUp() override {
        start_input_anew();
        input = create<ScriptedInput>();
        channel = input->call<KpadUser::vt::channel>(0);
    }
    void TearDown() override { delete_node(input); }

    void start(const std::vector<ScriptedInput::Command>& script) {
        auto* copy = static_cast<ScriptedInput::Command*>(game_new(u32(script.size() * sizeof script[0])));
        std::copy(script.begin(), script.end(), copy);
        input->start(copy);
    }

    // On which retraces a button is held, counted from the first.
    std::vector<u32> held(u32 button, u32 retraces) {
        std::vector<u32> found;
        for (u32 i = 1; i <= retraces; ++i) {
            run_hooks(scheduler->retrace_hooks);
            // Missiles stay held throughout, whatever the script or the weapon.
            EXPECT_TRUE(channel->held & kMissileButton);
            if (channel->held & button) found.push_back(i);
        }
        return found;
    }

    ScriptedInput* input;
    RemoteChannel* channel;
};

using Retraces = std::vector<u32>;

}  // namespace

TEST_F(ScriptedInputs, CommandsTakeTheirTime) {
    start({{ScriptedInput::kUseGauge, 0},
           {ScriptedInput::kWait, 3},
           {ScriptedInput::kUseGauge, 0},
           {ScriptedInput::kCollectItems, 2},
           {ScriptedInput::kUseGauge, 0},
           {9, 0},  // unknown
           {ScriptedInput::kUseGauge, 0},
           {ScriptedInput::kEnd, 0},
           {ScriptedInput::kUseGauge, 0}});
    // The presses are 5 retraces apart across a wait of 3, 18 across two items and 2 across the
    // unknown command, which is passed over. The gauge command behind kEnd is not reached.
    EXPECT_EQ(held(kGaugeButton, 60), (Retraces{1, 6, 24, 26}));
}

TEST_F(ScriptedInputs, FiresAsItsWeaponNeeds) {
    EXPECT_EQ(held(kFireButton, 40), (Retraces{1, 17, 33}));
    auto* player = static_cast<PlayerObject*>(game_new(sizeof(PlayerObject)));
    player->shot_list = create<ShotList>();
    player->shot_list->type = ShotKind::kBeam;  // goes on while fire is held
    input->player = player;
    EXPECT_EQ(held(kFireButton, 3), (Retraces{1, 2, 3}));
    // This is retrace 44 in all. The old rhythm of 16 would fire next at 49, so firing starts
    // afresh after the beam.
    input->player = nullptr;
    EXPECT_EQ(held(kFireButton, 1), (Retraces{1}));
}
