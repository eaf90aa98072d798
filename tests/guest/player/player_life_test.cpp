/*
 * Takes the player through two lives in a running stage and checks that the controls work at once
 * in both. A hit ends the first life, and the loop goes on when pausing is possible again.
 */
#include "guest/display/model_instance_b.h"
#include "guest/input/controller_buttons.h"
#include "guest/player/player_object.h"
#include "tests/support/play.h"

class PlayerLife : public PlayTest {};

TEST_F(PlayerLife, BeginsAnewAfterAHit) {
    start_in_play({kJourney, 0, 1, 0, 0});
    auto* input = static_cast<KpadUser*>(static_cast<TaskNode*>(stage->members->head));
    // A reference into the channel, so assigning to it changes what is held from the next frame
    // on.
    be_u32& buttons = input->call<KpadUser::vt::channel>(0)->held;
    for (u32 lives : {3u, 2u}) {
        EXPECT_EQ(stage->lives, lives);
        PlayerObject* player = stage->player();
        for (u32 pressed : {kRightButton, kLeftButton}) {
            f32 x = player->position.x;
            buttons = pressed;
            run_frame();
            EXPECT_EQ(player->position.x, x + (pressed == kRightButton ? 2 : -2)) << "in the frame of the press";
            EXPECT_EQ(player->body->position.x, player->position.x);
        }
        buttons = 0;
        player->note_hit_strength(1);
        run_frames(2);
        EXPECT_TRUE(stage->cant_pause);
        ASSERT_TRUE(run_until([&] { return !stage->cant_pause; }));
    }
}
