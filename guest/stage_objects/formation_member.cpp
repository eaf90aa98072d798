#include "guest/stage_objects/formation_member.h"

#include "guest/object_framework/drop_item.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/formation_group.h"

void lose_formation_member(StageObject* member, FormationGroup* group) {
    PlayStage* stage = member->owner;
    member->die({.points = 200});
    sound_interface->play_sound(kSoundEnemyLost);
    if (group->member_gone())
        stage->add_object(create<DropItem>(stage, member->position, stage->next_drop_kind(), 1));
    member->finish();
}
