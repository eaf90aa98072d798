#pragma once

#include "guest/stage_objects/unbuilt.h"

struct FormationEnemyA : Unbuilt<244, 0x8003BD80, FormationGroup*, const Vec2&, s32> {};
