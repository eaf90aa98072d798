#include "guest/stage_play/shake_action.h"

#include "guest/stage_play/play_stage.h"

void ShakeAction::construct(PlayStage* stage_, f32 strength_, f32 decay_) {
    TaskNode::construct(kTable);
    stage = stage_;
    decay = decay_;
    strength = strength_;
}

GUEST_FUNCTION(8007B230, ShakeAction::run)
void ShakeAction::run() {
    stage->start_shake(strength, decay);
    finish();
}
