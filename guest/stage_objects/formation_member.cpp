/*
 * Runs the current state of a formation member, then brings its model up to date, and handles the
 * loss of a member that was shot.
 */
#include "guest/stage_objects/formation_member.h"

#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/formation_group.h"

GUEST_FUNCTION(8003C9A0, FormationMember::update)
GUEST_FUNCTION(8003CFB0, FormationMember::update)
void FormationMember::update() {
    update_base();
    state_function.call(this);
    // Tested after the state, so a model made in this very frame is placed at once.
    if (!model) return;
    model->set_position(position);
    model->set_palette(palette->current_palette());
}

void lose_formation_member(StageObject* member, FormationGroup* group) {
    PlayStage* stage = member->owner;
    member->shot_down({.points = 200});
    if (group->member_gone()) stage->add_object(create<DropItem>(stage, member->position, stage->next_drop_kind(), 1));
}
