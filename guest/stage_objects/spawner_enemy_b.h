#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SpawnerEnemyB : Unbuilt<256, 0x80043110, const Vec2&, s32, const PlacementRecord*> {};
