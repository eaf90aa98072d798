#pragma once

#include "guest/stage_objects/unbuilt.h"

struct SpawnerEnemyA : Unbuilt<248, 0x80041910, const Vec2&, const PlacementRecord*> {};
