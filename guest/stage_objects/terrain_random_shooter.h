#pragma once

#include "guest/stage_objects/unbuilt.h"

struct TerrainRandomShooter : Unbuilt<252, 0x80035F80, const Vec2&, s32, const PlacementRecord*> {};
