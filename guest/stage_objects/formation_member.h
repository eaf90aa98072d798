#pragma once

#include "guest/object_framework/stage_object.h"

struct FormationGroup;
struct PaletteCycle;

// What the members of most formations have in common. A FormationEnemyA has the same in another order.
struct FormationMember : StageObject {
    Member state_function;
    Ptr<ModelInstance> model;  // null until its turn comes
    Ptr<PaletteCycle> palette;
    Ptr<FormationGroup> group;
    be_u32 unused_212;
    be_f32 speed;

    void update();
};
static_assert(sizeof(FormationMember) == 220);

// A member that was shot: whoever shoots the last one of a formation finds an item. One that flies out of the field
// doesn't count as shot, so there is no item then.
void lose_formation_member(StageObject* member, FormationGroup* group);
