#include "guest/input/controller_buttons.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/stage_runtime/hit_list.h"
#include "tests/support/player.h"

#include <algorithm>

namespace {

class SampleShips : public PlayerTest {
protected:
    // With one press, until the shots are gone.
    bool shoots_ahead() {
        constexpr s32 kFar = 400;
        const s32 y = to_s32(ship->position.y);
        auto is_ahead = [&](const HitRecord& hit) {
            return hit.side == kPlayerSide && hit.role == kAttack && hit.box.right >= kFar && hit.box.top <= y &&
                   hit.box.bottom >= y;
        };
        bool found = false;
        for (u32 frame = 0; frame < 60; ++frame) {
            hold(frame == 0 ? u32(kFireButton) : 0);
            HitRecord* records = hit_list->records;
            found |= std::any_of(records, records + hit_list->count, is_ahead);
        }
        return found;
    }
};

}  // namespace

// Large enemies wait there. Most powers can be taken twice.
TEST_F(SampleShips, ShootAheadWithEachOfTheirPowers) {
    GaugeRow* gauge = stage->gauge_row;
    for (u32 kind = 0; kind < kShipKinds; ++kind) {
        take_ship(kind);
        gauge->clear_items();
        for (u32 item : game_params->gauge_items) {
            if (item != 0) gauge->add_item(item);
        }
        gauge->save_items();
        for (u32 slot = 1; slot <= gauge->items.size(); ++slot) {
            ship->state_restart();
            for (u32 taken : {1, 2}) {
                gauge->select(slot);
                hold(kGaugeButton);
                EXPECT_TRUE(shoots_ahead()) << "ship " << kind + 1 << ", power " << slot << ", taken " << taken;
            }
        }
    }
}
