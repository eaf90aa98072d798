#include "sample/stand_ins/pilot.h"

#include "guest/data/game_params.h"
#include "guest/input/input_router.h"
#include "guest/object_framework/drop_item.h"
#include "guest/play_scene/gauge_row.h"

#include <cmath>

namespace {

constexpr u32 kPlayButtons = kUpButton | kDownButton | kLeftButton | kRightButton | kFireButton | kMissileButton |
                             kGaugeButton;
constexpr u32 kPatience = 180;
constexpr u32 kFastEnough = 2;
constexpr u32 kWeaponFrames = 120, kShotTypes = 20, kMissileTypes = 11;

}  // namespace

void SamplePilot::construct(PlayStage* stage_) {
    vtable = kTable;
    stage = stage_;
    frame = patience = 0;
}

GUEST_FUNCTION(F0FF0030, SamplePilot::process)
u32 SamplePilot::process(u32 buttons) {
    ++frame;
    if (buttons & kPlayButtons) patience = kPatience;
    game_params->survive_hits = patience == 0;
    if (patience == 0) return fight() | fly();
    --patience;
    return buttons;
}

// With one weapon after the other.
u32 SamplePilot::fight() {
    PlayerObject* player = stage->player();
    if (frame % kWeaponFrames == 0) {
        player->set_shots(frame / kWeaponFrames % kShotTypes);
        player->set_missiles(frame / kWeaponFrames % kMissileTypes);
    }
    bool fires = frame % 8 < 4 || is_type_18_or_19(player, player->equip_a());
    u32 buttons = fires ? kFireButton | kMissileButton : kMissileButton;
    u32 item = stage->gauge_row->selected_item();
    bool is_wanted = item != 0 && (gauge_record_value(item) != 1 || player->speed_level < kFastEnough);
    return is_wanted && frame % 16 == 0 ? buttons | kGaugeButton : buttons;
}

// Towards the nearest item, above the ground.
u32 SamplePilot::fly() {
    PlayerObject* player = stage->player();
    Vec2 goal{160, 200};
    f32 nearest = 1000;
    for (TaskNode* node : nodes(*stage->objects)) {
        if (node->vtable != DropItem::kTable) continue;
        auto* item = static_cast<DropItem*>(node);
        f32 distance = length(item->position - player->position);
        if (item->model->is_hidden() || distance > nearest || item->position.x > 500) continue;
        nearest = distance;
        goal = item->position;
    }
    if (player->terrain_hit({24, 32})) goal.y = player->position.y - 40;
    Vec2 way = goal - player->position;
    u32 buttons = 0;
    if (std::abs(way.x) > 6) buttons |= way.x > 0 ? kRightButton : kLeftButton;
    if (std::abs(way.y) > 6) buttons |= way.y > 0 ? kDownButton : kUpButton;
    return buttons;
}
