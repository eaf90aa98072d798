#include "guest/app/game_app.h"
#include "guest/app/system_manager.h"
#include "guest/data/game_params.h"
#include "guest/input/input_handlers.h"
#include "guest/object_framework/drop_item.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/play_scene/play_scene.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_change_task.h"

#include <cmath>

// While nobody presses anything on a journey, the sample's ship flies by itself, and nothing can hurt it: so its stages
// can be looked at. The minus button leads to the next one.

namespace {

constexpr u32 kPlayButtons = kUpButton | kDownButton | kLeftButton | kRightButton | kFireButton | kMissileButton |
                             kGaugeButton;
constexpr u32 kPatience = 180;
constexpr u32 kFastEnough = 2;
constexpr u32 kWeaponFrames = 120, kShotTypes = 20, kMissileTypes = 11;
constexpr u32 kLastStage = 6;  // an extra one

u32 frame, patience;  // frames for which it still leaves the flying to others

void go_to_next_stage(PlayStage* stage) {
    stage->stage = stage->stage % kLastStage + 1;
    stage->return_stage = 1;
    stage->stage_changes->append(create<StageChangeTask>(stage));
}

// With one weapon after the other.
u32 fight(PlayStage* stage) {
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

// Towards the nearest item, between the ground and what hangs down.
u32 fly(PlayStage* stage) {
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
    s32 side = player->position.y > 240 ? 1 : -1;
    if (player->terrain_hit({24, 32 * side})) goal.y = player->position.y - f32(40 * side);
    Vec2 way = goal - player->position;
    u32 buttons = 0;
    if (std::abs(way.x) > 6) buttons |= way.x > 0 ? kRightButton : kLeftButton;
    if (std::abs(way.y) > 6) buttons |= way.y > 0 ? kDownButton : kUpButton;
    return buttons;
}

u32 process(InputHandlerE* handler, u32 buttons) {
    buttons = handler->process(buttons);
    PlayStage* stage = app_object->system_manager->play_scene->first_scene->stage;
    if (stage->play_mode != kJourney || stage->cant_pause) return buttons;
    if (home_channel->status.pressed & kRemoteMinus && stage->stage_changes->empty()) go_to_next_stage(stage);

    ++frame;
    if (buttons & kPlayButtons) patience = kPatience;
    game_params->survive_hits = patience == 0;
    if (patience == 0) return fight(stage) | fly(stage);
    --patience;
    return buttons;
}

constexpr Address kProcess = 0xF0FF0030;

// It takes the place of the last step between the controllers and the ship.
void hire_pilot() { *at<be_u32>(InputHandlerE::kTable + InputHandler::vt::process::offset) = kProcess; }

}  // namespace

GUEST_FUNCTION(F0FF0030, process)
GUEST_FUNCTION(F0FF0034, hire_pilot)
