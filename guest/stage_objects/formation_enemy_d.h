#pragma once

#include "guest/stage_objects/unbuilt.h"

struct FormationEnemyD : Unbuilt<236, 0x8003D780, FormationGroup*, const Vec2&> {};
