#pragma once

#include "guest/stage_objects/unbuilt.h"

struct FormationEnemyC : Unbuilt<244, 0x8003CE50, FormationGroup*, const Vec2&, s32> {};
