#pragma once

#include "guest/stage_objects/unbuilt.h"

struct TerrainCannonEnemy : Unbuilt<252, 0x8003A5E0, const Vec2&, s32, const PlacementRecord*> {};
