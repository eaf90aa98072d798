#include "guest/stage_objects/formation_member.h"

#include "guest/object_framework/drop_item.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/formation_group.h"

void lose_formation_member(StageObject* member, FormationGroup* group) {
    PlayStage* stage = member->owner;
    member->shot_down({.points = 200});
    if (group->member_gone())
        stage->add_object(create<DropItem>(stage, member->position, stage->next_drop_kind(), 1));
}
