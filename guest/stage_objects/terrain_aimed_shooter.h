#pragma once

#include "guest/stage_objects/unbuilt.h"

struct TerrainAimedShooter : Unbuilt<248, 0x80034E70, const Vec2&, s32, const PlacementRecord*> {};
