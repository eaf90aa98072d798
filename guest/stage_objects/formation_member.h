#pragma once

#include "guest/object_framework/stage_object.h"

struct FormationGroup;

// A member that was shot: whoever shoots the last one of a formation finds an item. One that flies out of the field
// doesn't count as shot, so there is no item then.
void lose_formation_member(StageObject* member, FormationGroup* group);
