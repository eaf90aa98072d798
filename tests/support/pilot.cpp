#include "tests/support/pilot.h"

#include "guest/data/game_params.h"
#include "guest/input/input_handlers.h"
#include "guest/object_framework/drop_item.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_play/play_stage.h"

#include <cmath>

namespace {

constexpr u32 kFastEnough = 2;
constexpr u32 kWeaponFrames = 120;

FirstScene* scene;
u32 frame;

// With one weapon after the other.
u32 fight(PlayStage* stage) {
    PlayerObject* player = stage->player();
    if (frame % kWeaponFrames == 0) {
        player->set_shots(frame / kWeaponFrames % ShotKind::kTypes);
        player->set_missiles(frame / kWeaponFrames % MissileKind::kTypes);
    }
    bool fires = frame % 8 < 4 || fires_while_held(player, player->shot_type());
    u32 buttons = fires ? kFireButton | kMissileButton : kMissileButton;
    u32 item = stage->gauge_row->selected_item();
    s32 kind = gauge_record_value(item);
    bool is_wanted =
        item != 0 && (kind == GaugeRow::kSpeed ? player->speed_level < kFastEnough : kind >= GaugeRow::kOption);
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
    if (player->terrain_hit({24, 32})) goal.y = player->position.y - 40;
    else if (player->terrain_hit({48, -32})) goal.y = player->position.y + 40;
    Vec2 way = goal - player->position;
    u32 buttons = 0;
    if (std::abs(way.x) > 6) buttons |= way.x > 0 ? kRightButton : kLeftButton;
    if (std::abs(way.y) > 6) buttons |= way.y > 0 ? kDownButton : kUpButton;
    return buttons;
}

u32 process(InputHandlerE* handler, u32 buttons) {
    buttons = handler->process(buttons);
    PlayStage* stage = scene->stage;
    if (stage->cant_pause) return buttons;
    ++frame;
    game_params->survive_hits = 1;
    return fight(stage) | fly(stage);
}

constexpr Address kProcess = 0xF1FF0030;

// The last step between the controllers and the ship.
be_u32& last_step() { return *at<be_u32>(InputHandlerE::kTable + InputHandler::vt::process::offset); }
u32 usual_step;

}  // namespace

GUEST_FUNCTION(F1FF0030, process)

Pilot::Pilot(FirstScene* scene_) {
    scene = scene_;
    frame = 0;
    usual_step = last_step();
    last_step() = kProcess;
}

Pilot::~Pilot() {
    last_step() = usual_step;
    game_params->survive_hits = 0;
}
