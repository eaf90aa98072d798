#pragma once

#include "guest/stage_objects/unbuilt.h"

struct FormationEnemyB : Unbuilt<256, 0x8003C7F0, FormationGroup*, const Vec2&, s32, f32, f32, f32> {};
