/*
 * Replaces the simple player of StageTest with a full PlayerObject that has a gauge row and a
 * controller, which tests work through hold and choose.
 */
#pragma once

#include "guest/input/remote_channel.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/player/player_data.h"
#include "guest/player/player_object.h"
#include "tests/support/stage.h"

// The game's player, alone in an empty stage. The tests hold its buttons.
class PlayerTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        player_file_static_init();
        current_draw_buffer_small = create<DrawCommandBuffer>(0x8000);
        stage->controls = create<RemoteChannel>();
        stage->gauge_row = create<GaugeRow>(u8(0));
        for (u32 item :
             {kSpeedItem, kMissileItem, kSpreadItem, kBeamItem, kOptionItem, kFrontShieldItem, kBodyShieldItem})
            stage->gauge_row->add_item(item);
        stage->gauge_row->rebuild();
        stage->gauge_row->save_items();
        // The simple player has to leave the list first, or two would fly. add_player then makes
        // the ship the current one.
        stage->players->clear();
        ship = create<PlayerObject>(0, stage, 0u);
        stage->add_player(ship);
        run_frames(1);
    }

    void hold(u32 buttons, u32 frames = 1) {
        while (frames-- > 0) {
            // Only the first frame can show a change: held for 3 frames, a new button differs from
            // previous just once. It stays held afterwards, until hold(0).
            stage->controls->previous = stage->controls->held;
            stage->controls->held = buttons;
            run_frames(1);
        }
    }

    void choose(u32 item) { ship->activate_gauge_item(item); }

    PlayerObject* ship;
};
